import { createHmac, randomBytes, timingSafeEqual } from "node:crypto";
import { mkdirSync } from "node:fs";
import { dirname } from "node:path";
import { readKept } from "./kept_file";
import { replaceFile } from "./replace_file";

interface Book {
  /** What the codes below are made with; it never leaves this machine. */
  key: string;
  /** Marks of the passwords by user id. */
  passwords: Record<string, string>;
}

/** What a client gets when it signs in. */
export interface Account {
  userId: number;
  /** Signs in again. */
  token: string;
  /** Shows the game server who it talks to. */
  authorCode: string;
}

/** The players' accounts. An unknown user id signs up with the password that comes first. */
export class Accounts {
  private book: Book;

  constructor(private readonly file: string) {
    this.book = readKept<Book>(file, readJson, "anybody's account") ?? {
      key: randomBytes(32).toString("hex"),
      passwords: {},
    };
  }

  /** Nothing for a wrong password. The token is as good as one. */
  login(userId: number, password: string): Account | undefined {
    if (!Number.isSafeInteger(userId) || userId <= 0 || !password) return undefined;
    const mark = this.sign("password", `${userId} ${password}`);
    const token = this.sign("token", userId);
    const known = this.book.passwords[userId];
    if (known === undefined) {
      this.keep({ ...this.book, passwords: { ...this.book.passwords, [userId]: mark } });
    } else if (!isSame(known, mark) && !isSame(token, password)) {
      return undefined;
    }
    return { userId, token, authorCode: this.sign("author", userId) };
  }

  /** Whether a client that names a user id is that user. Holds over restarts of the services. */
  isAuthor(userId: number, authorCode: string) {
    return isSame(this.sign("author", userId), authorCode);
  }

  /** On the disk first: an account that is not there after a restart belongs to whoever signs up then. */
  private keep(book: Book) {
    // Whoever reads the key can sign in as anybody.
    const usual = process.umask(0o077);
    try {
      mkdirSync(dirname(this.file), { recursive: true });
      replaceFile(this.file, JSON.stringify(book));
    } finally {
      process.umask(usual);
    }
    this.book = book;
  }

  private sign(kind: string, text: string | number) {
    return createHmac("sha256", this.book.key).update(`${kind} ${text}`).digest("hex");
  }
}

const readJson = (bytes: Buffer) => JSON.parse(bytes.toString());

function isSame(a: string, b: string) {
  const [left, right] = [Buffer.from(a), Buffer.from(b)];
  return left.length === right.length && timingSafeEqual(left, right);
}
