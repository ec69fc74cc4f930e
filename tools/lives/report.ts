import { readFileSync } from "node:fs";
import { growths } from "./growth";
import { diaryOf } from "./life";

type Line = Record<string, number> & {
  day: number;
  duels: { fought: number; won: number };
  gains: Record<string, Record<string, number>>;
  places: Record<string, number>;
};

const GEM = 11011001;
/** Days that the table shows. */
const SHOWN = [1, 3, 7, 14, 30, 60, 90, 120];

const row = (cells: readonly unknown[]) => `| ${cells.join(" | ")} |`;

/** How far everything came, and the longest that it stood still once it had begun. */
export function report(who: string) {
  const diary = readFileSync(diaryOf(who), "utf8")
    .trim()
    .split("\n")
    .map((text): Line => JSON.parse(text));
  const shown = diary.filter(({ day }) => SHOWN.includes(day) || day === diary.length);
  const head = [who, ...shown.map(({ day }) => `day ${day}`), "longest wait"];
  const rows = Object.keys(growths).map((name) => [
    name,
    ...shown.map((line) => short(line[name])),
    wait(diary, name),
  ]);
  const gems = [...new Set(diary.flatMap(({ gains }) => Object.keys(gains[GEM] ?? {})))]
    .map((source): [string, ...number[]] => [source, ...spans(diary).map((days) => average(days, source))])
    .filter(([, ...counts]) => counts.some((count) => Math.abs(count) >= 50))
    .sort((a, b) => b[2] - a[2]);
  const won = diary.at(-1)?.duels ?? { fought: 0, won: 0 };
  return [
    "",
    row(head),
    row(head.map(() => "---")),
    ...rows.map(row),
    "",
    row(["gems a day", "days 1 to 7", "8 to 30", "31 to 60", "61 to 120"]),
    row(["---", "---", "---", "---", "---"]),
    row(["all", ...spans(diary).map((days) => Math.round(sum(days.map(income)) / days.length))]),
    ...gems.map(row),
    "",
    row(["place", "first", "tenth", "median", "last"]),
    row(["---", "---", "---", "---", "---"]),
    ...Object.keys(diary[0].places).map((name) =>
      row([name, ...spread(diary.map(({ places }) => places[name]))]),
    ),
    "",
    `Duels won: ${won.won} of ${won.fought}.`,
  ].join("\n");
}

const sum = (numbers: readonly number[]) => numbers.reduce((all, each) => all + each, 0);
const short = (count = 0) => (count >= 1e7 ? count.toExponential(1) : count);
const income = ({ gains }: Line) => sum(Object.values(gains[GEM] ?? {}).filter((gained) => gained > 0));

const spans = (diary: readonly Line[]) =>
  [diary.slice(0, 7), diary.slice(7, 30), diary.slice(30, 60), diary.slice(60)].filter(
    (days) => days.length > 0,
  );

/** How the places of his days are spread, from the second week on: before, he is new. */
function spread(places: readonly number[]) {
  const sorted = places
    .slice(7)
    .filter(Boolean)
    .sort((a, b) => a - b);
  return [0, 0.1, 0.5, 1].map((share) => sorted[Math.round(share * (sorted.length - 1))] ?? "");
}

const average = (days: readonly Line[], source: string) =>
  Math.round(sum(days.map(({ gains }) => gains[GEM]?.[source] ?? 0)) / days.length);

/** "9 from day 30": days without a step, and the last one before them. What has not begun does not wait. */
function wait(diary: readonly Line[], name: string) {
  const steps = diary.filter((line, index) => index > 0 && line[name] > diary[index - 1][name]);
  if (steps.length === 0) return "never begun";
  const days = [...steps.map(({ day }) => day), diary.length];
  const waits = days.slice(1).map((day, index) => [day - days[index], days[index]]);
  const [longest, since] = waits.reduce((a, b) => (b[0] > a[0] ? b : a), [0, 0]);
  return `${longest} from day ${since}`;
}
