import { Prefab, ref } from "#engine/prefab";
import { DESIGN_SIZE, node, part, sprite } from "#kit/build";
import { fill, fillScreen } from "#kit/windows";
import mainView from "./gvg_main_view";
import { army, nameTag } from "./map/gvg_army";
import city from "./map/gvg_city";

/** The player's avatar, which bobs above their place on the map. */
const selfMark = node("self", { components: [part("gvg_self_mark")] }, [
  node("pin", {}, [
    sprite("arrow", "images/kit/tip_arrow", { y: -4, width: 44, height: 30 }),
    node("head", { y: 46, width: 80, height: 80 }),
  ]),
]);

const map = node("map", DESIGN_SIZE, [
  node("ground", { components: [part("Graphics")] }),
  ...["roads", "lines", "scenery"].map((layer) => node(layer)),
  node("shadows", { components: [part("gvg_cloud_shadows")] }),
  ...["cities", "armies", "signs"].map((layer) => node(layer)),
  selfMark,
]);

export default () =>
  node("gvg_window", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    node(
      "map_view",
      {
        ...DESIGN_SIZE,
        components: [
          part("ScrollView", { content: ref("map"), horizontal: true }),
          part("Still"),
          fill(),
          part("gvg_map_comp", {
            cityPrefab: new Prefab(city()),
            armyPrefab: new Prefab(army),
            signPrefab: new Prefab(nameTag),
          }),
        ],
      },
      [map],
    ),
    mainView(),
  ]);
