import { ConsoleTool } from "#scripts/client_core/debug/console_tool";

/**
 * Warns testers about dates that are created from a string such as "2024-04-01", which iPhones can't parse.
 */
export function warnOfDateStrings() {
  globalThis.Date = new Proxy(Date, {
    construct(type, args, newTarget) {
      const [text] = args;
      if (typeof text === "string" && text.includes("-")) {
        ConsoleTool.print("错误", `必须把日期'-'转为'/' 因为在ios解析会失败${text}`);
      }
      return Reflect.construct(type, args, newTarget);
    },
  });
}
