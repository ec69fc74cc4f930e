import { ConsoleTool } from "#scripts/client_core/debug/console_tool";

/** Tells testers of dates that are made from a text such as "2024-04-01": phones of one kind cannot read it. */
export function warnOfDates() {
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
