import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { ComponentName } from "../../engine/component.ts";

export const projectFolder = join(import.meta.dirname, "../..");

/** A class that is registered as a component or has a prefab. */
export interface ComponentClass {
  /** Path of its file in the project, without the extension. */
  module: string;
  className: string;
  /** Position of `className` in the file, from 0. */
  line: number;
  column: number;
  /** Whether other files can import it by its name. */
  isExported: boolean;
  /** Name under which it is registered. */
  name?: ComponentName;
  /** Path of its prefab. */
  resPath?: string;
  /** Components that it binds: the path of the node, and the component's name or class. */
  boundComponents: [path: string, component: string][];
}

const CLASS = /(?:\bcomponent\("([^"]+)"\)\W+|^ *)(export )?(?:default |abstract )*class (\w+)/gm;
const BOUND_COMPONENT = /@ncg\(\{\s*(?:path|list): "([^"]+)"[^}]*?\b(?:comp|type): "?(\w+)/g;

/** Finds the components in these folders of the project. */
export function findComponentClasses(folders: string[]) {
  return folders.flatMap((folder) =>
    readdirSync(join(projectFolder, folder), { recursive: true, encoding: "utf8" })
      .filter((file) => file.endsWith(".ts"))
      .flatMap((file) => readClasses(`${folder}/${file.replaceAll("\\", "/")}`)),
  );
}

function readClasses(file: string): ComponentClass[] {
  const code = readFileSync(join(projectFolder, file), "utf8");
  // Skip most files quickly, because this runs after each change during development.
  if (!/\bcomponent\("| resPath = "/.test(code)) return [];
  const matches = [...code.matchAll(CLASS)];
  return matches
    .map((match, index) => {
      const [text, name, exported, className] = match;
      const end = match.index + text.length;
      const before = code.slice(0, end - className.length).split("\n");
      const body = code.slice(end, matches[index + 1]?.index);
      return {
        module: file.slice(0, -".ts".length),
        className,
        line: before.length - 1,
        column: before[before.length - 1].length,
        // A class with type parameters or a default export can't be extended by the generated types.
        isExported: exported !== undefined && !text.includes(" default ") && body[0] !== "<",
        name: name as ComponentName | undefined,
        resPath: /\bstatic [a-z ]*resPath = "([^"]+)"/.exec(body)?.[1],
        boundComponents: [...body.matchAll(BOUND_COMPONENT)].map(([, path, type]): [string, string] => [
          path,
          type,
        ]),
      };
    })
    .filter(({ name, resPath }) => name ?? resPath);
}

/** Returns the key of the class's nodes in `PrefabNodes`. */
export const getNodesKey = ({ resPath, name }: Pick<ComponentClass, "resPath" | "name">) =>
  String(resPath ?? name);
