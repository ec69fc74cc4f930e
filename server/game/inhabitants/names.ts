import { createSeededRandom, pickRandomWith, shuffleWith } from "./seeded_random";

/** Maximum length of a name, the same as for players. */
const MAX_NAME_LENGTH = 12;

const splitWords = (text: string) => text.split(" ");

const firstWords = splitWords(
  "Tiny Sleepy Mossy Happy Fuzzy Brave Lucky Misty Sunny Jolly Wobbly Round Dizzy Cozy Rusty Snowy Quiet Bouncy",
);
const secondWords = splitWords(
  "Turnip Pebble Acorn Clover Noodle Muffin Bean Button Pickle Waffle Radish Toad Biscuit Mochi Fern Puddle Otter " +
    "Berry Plum Onion Snail Badger Kettle Lantern Thistle Crumb Walnut Sprout Comet Pancake",
);
const singleNames = splitWords(
  "Momo Pip Nilo Tuca Bento Lulu Yuki Dodo Kiko Rafa Mimi Zeca Nana Tom Ari Juju Hugo Lia Otto Bia",
);
const chineseFirstWords = splitWords("小 大 软软 困困 圆圆 爱吃的 会飞的 迷路的 快乐 森林");
const chineseSecondWords = splitWords(
  "团子 萝卜 蘑菇 豆包 年糕 松果 云朵 饭团 汤圆 橡果 布丁 南瓜 星星 面包",
);

const combineWords = (first: readonly string[], second: readonly string[]) =>
  first.flatMap((start) => second.map((end) => start + end)).filter((name) => name.length <= MAX_NAME_LENGTH);

const latinNames = shuffleWith(createSeededRandom("names"), [
  ...combineWords(firstWords, secondWords),
  ...singleNames,
]);
const chineseNames = shuffleWith(
  createSeededRandom("names"),
  combineWords(chineseFirstWords, chineseSecondWords),
);

/** Returns a name that looks like a player's. It is different for each number below 560. */
export const getInhabitantName = (index: number) =>
  index % 4 === 3 ? chineseNames[(index - 3) / 4] : latinNames[index - Math.floor((index + 1) / 4)];

/** Returns the default name of a new player. Without names, new players would all look the same to others. */
export const getDefaultName = (id: number) =>
  `${pickRandomWith(createSeededRandom("nickname", id), secondWords)}${10 + (id % 90)}`;

export const guildNames = splitWords(
  "MossyHollow 团子联盟 TurnipClub NightOwls 萝卜大队 RoundTable PebbleCreek AcornGuard 森林茶会 SunnyMeadow " +
    "CampfireCrew 饭团工坊 LuckyClovers DustyBoots 蘑菇王国 SnailRacers BerryPickers TheKettles 云朵旅团 LastBiscuit",
);
