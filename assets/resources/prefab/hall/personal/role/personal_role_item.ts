import { stars } from "#kit/bars";
import { KIT_FOLDER, label, nineSlice, node, skeleton, sprite } from "#kit/build";
import { pressable, rowLayout } from "#kit/buttons";
import { badge, card, inner } from "#kit/panels";
import { outlined } from "#kit/text";

const SIZE = { width: 220, height: 200 };

const textLabel = (name: string, text: string) =>
  node(name, { width: 96, height: 26 }, [label("text:lab", text, "quiet", { width: 96 })]);

/** A gloop on its card: quality and race on top, then the figure, its stars, its name and its state. */
export default () =>
  node("personal_role_item", { ...SIZE, components: [pressable(0.97)] }, [
    card("card:spr", SIZE),
    inner("field:spr", { tone: "sky", top: 12, width: 196, height: 112 }),
    nineSlice("select", `${KIT_FOLDER}chosen`, { width: 228, height: 208, active: false }),
    skeleton("wing:ske", "", { y: -3, scale: 0.5 }),
    skeleton("role:ske", "", { y: -12, scale: 0.6 }),
    sprite("quality:spr", "", { x: -72, y: 74, scale: 0.75 }),
    sprite("race:spr", "", { x: -84, y: 36, width: 36, height: 36 }),
    node("artifact", { right: 12, top: 48, width: 48, height: 48 }),
    stars("star", 3, { y: -27, size: 25 }),
    label("name:lab", "", "strong", { y: -51, width: 192, height: 30 }),
    node("state", { y: -75, width: 196, height: 26, components: [rowLayout(6)] }, [
      label("level:lab", "", "quiet"),
      textLabel("none", "i18n_73"),
      label("activate:lab", "i18n_74", "gain"),
      sprite("break", `${KIT_FOLDER}up`, { scale: 0.8 }),
      label("fragment:lab", "", "gain"),
    ]),
    nineSlice("battle", `${KIT_FOLDER}fill_green`, { right: 8, top: 8, width: 96, height: 28 }, [
      label("text:lab", "i18n_72", outlined(18), { width: 86, height: 24 }),
    ]),
    badge("redpoint", { right: -8, top: -8, width: 36, height: 36, active: false }),
  ]);
