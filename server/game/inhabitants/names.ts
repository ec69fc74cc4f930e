import { pickRandomWith, seededRandom, shuffleWith } from "./seeded_random";

/** Maximum length of a name, the same as for players. */
const MAX_LENGTH = 12;

const splitWords = (text: string) => text.split(" ");

const firsts = splitWords(
  "Tiny Sleepy Mossy Happy Fuzzy Brave Lucky Misty Sunny Jolly Wobbly Round Dizzy Cozy Rusty Snowy Quiet Bouncy",
);
const seconds = splitWords(
  "Turnip Pebble Acorn Clover Noodle Muffin Bean Button Pickle Waffle Radish Toad Biscuit Mochi Fern Puddle Otter " +
    "Berry Plum Onion Snail Badger Kettle Lantern Thistle Crumb Walnut Sprout Comet Pancake",
);
const alone = splitWords(
  "Momo Pip Nilo Tuca Bento Lulu Yuki Dodo Kiko Rafa Mimi Zeca Nana Tom Ari Juju Hugo Lia Otto Bia",
);
const chineseFirsts = splitWords("小 大 软软 困困 圆圆 爱吃的 会飞的 迷路的 快乐 森林");
const chineseSeconds = splitWords("团子 萝卜 蘑菇 豆包 年糕 松果 云朵 饭团 汤圆 橡果 布丁 南瓜 星星 面包");

const joined = (first: readonly string[], second: readonly string[]) =>
  first.flatMap((start) => second.map((end) => start + end)).filter((name) => name.length <= MAX_LENGTH);

const latin = shuffleWith(seededRandom("names"), [...joined(firsts, seconds), ...alone]);
const chinese = shuffleWith(seededRandom("names"), joined(chineseFirsts, chineseSeconds));

/** Returns a name that looks like a player's. It is different for each number below 560. */
export const nameOf = (index: number) =>
  index % 4 === 3 ? chinese[(index - 3) / 4] : latin[index - Math.floor((index + 1) / 4)];

/** Returns the default name of a new player. Without names, new players would all look the same to others. */
export const defaultNameOf = (id: number) =>
  `${pickRandomWith(seededRandom("nickname", id), seconds)}${10 + (id % 90)}`;

export const guildNames = splitWords(
  "MossyHollow 团子联盟 TurnipClub NightOwls 萝卜大队 RoundTable PebbleCreek AcornGuard 森林茶会 SunnyMeadow " +
    "CampfireCrew 饭团工坊 LuckyClovers DustyBoots 蘑菇王国 SnailRacers BerryPickers TheKettles 云朵旅团 LastBiscuit",
);
