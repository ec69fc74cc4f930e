import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";

// biome-ignore format: a compact list
const FAMILY_NAMES = [
  "赵", "钱", "孙", "李", "周", "吴", "郑", "王", "冯", "陈",
  "褚", "卫", "蒋", "沈", "韩", "杨", "司马", "上官", "欧阳", "夏侯",
];
// biome-ignore format: a compact list
const CHINESE_NUMBERS = [
  "一", "二", "三", "四", "五", "六", "七", "八", "九", "十",
  "十一", "十二", "十三", "十四", "十五", "十六", "十七", "十八", "十九",
];
const ZODIAC_ANIMALS = ["鼠", "牛", "虎", "兔", "龙", "蛇", "马", "羊", "猴", "鸡", "狗", "猪"];

const PORTRAIT_COUNT = 10;

const rollIndex = (count: number) => Math.floor(Math.random() * count);
const pickOne = (texts: readonly string[]) => texts[rollIndex(texts.length)];

export const createRandomNick = () =>
  pickOne(FAMILY_NAMES) + pickOne(CHINESE_NUMBERS) + pickOne(ZODIAC_ANIMALS);

/** Returns an avatar for a test player: the ID of one of the first gloops. */
export const pickRandomPortrait = () => `${FIRST_GLOOP_ID + rollIndex(PORTRAIT_COUNT)}`;
