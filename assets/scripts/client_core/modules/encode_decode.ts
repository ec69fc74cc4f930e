import { md5 } from "js-md5";
import { core } from "./core_module";

class EncodeDecodeClass {
  /** Returns the MD5 hash of a text, as 32 hex digits in lower case. */
  hex_md5(text: string) {
    return md5(text);
  }

  base64Decode(text: string) {
    return Uint8Array.from(atob(text), (char) => char.charCodeAt(0));
  }
}

export const EncodeDecode = new EncodeDecodeClass();

core.setModule("EncodeDecode", EncodeDecode);

declare module "./core_module" {
  interface CoreServices {
    EncodeDecode: EncodeDecodeClass;
  }
}
