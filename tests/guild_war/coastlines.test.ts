import { expect, it } from "vitest";
import { type Area, createAreas } from "#scripts/guild_war/map/coastlines";
import rows from "../../assets/resources/ClientConfig/GVGMapConfigData.json";

function containsPoint({ outline }: Area, x: number, y: number) {
  let isInside = false;
  for (let i = 0, last = outline.length - 2; i < outline.length; last = i, i += 2) {
    const ax = outline[i];
    const ay = outline[i + 1];
    const bx = outline[last];
    const by = outline[last + 1];
    if (ay > y !== by > y && x < ((bx - ax) * (y - ay)) / (by - ay) + ax) isInside = !isInside;
  }
  return isInside;
}

it("every tile of the map shows its own ground, even on islands and in clearings", () => {
  const grounds: number[][] = [];
  for (const [, y, x, ground] of rows.slice(1) as number[][]) {
    grounds[y - 1] ??= [];
    grounds[y - 1][x - 1] = ground;
  }
  const areas = createAreas(grounds);
  const shown = grounds.map((row, y) =>
    row.map((_, x) => areas.findLast((area) => containsPoint(area, x + 0.5, y + 0.5))?.ground),
  );
  expect(shown).toEqual(grounds);
});
