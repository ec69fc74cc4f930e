import { field } from "#kit/bars";
import { label } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 670;
const ROW_WIDTH = WIDTH - 56;

const clockLabels = (name: string, title: string, top: number) => [
  label(`${name}Title:lab`, title, "heading", { left: 34, top, width: 300 }),
  label(`${name}:lab`, "", "text", {
    left: 34,
    top: top + 42,
    width: ROW_WIDTH,
    height: 110,
    lineHeight: 36,
  }),
];

/** Fields for a value and its time zone, and the converted value. */
const converter = (
  names: [from: string, zone: string, to: string, go: string],
  captions: string[],
  top: number,
) => [
  label(`${names[0]}Title:lab`, captions[0], "strong", { left: 34, top, width: 400 }),
  field(names[0], "", { left: 28, top: top + 40, width: 340 }),
  label(`${names[1]}Title:lab`, "时区:", "text", { left: 380, top: top + 54, width: 70 }),
  field(names[1], "", { left: 456, top: top + 40, width: 90 }),
  button(names[3], "green", captions[1], { right: 24, top: top + 36, width: 92, height: 74, size: 22 }),
  inner(`${names[2]}Back`, { left: 28, top: top + 118, width: ROW_WIDTH, height: 56 }),
  label(names[2], "", "strong", { left: 48, top: top + 130, width: ROW_WIDTH - 40 }),
];

export default () =>
  popUp("debug_time_window", "时间戳工具", { width: WIDTH, height: 880, ribbon: "blue" }, [
    ...clockLabels("local", "本地时间", 60),
    ...clockLabels("server", "服务器时间", 230),
    ...converter(["stamp:edi", "stampZone:edi", "stampDate:lab", "toDate:but"], ["时间戳转换", "转换"], 420),
    ...converter(["date:edi", "dateZone:edi", "dateStamp:lab", "toStamp:but"], ["获取时间戳", "转换"], 630),
  ]);
