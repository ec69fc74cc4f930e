import { sprite } from "#kit/build";

export default () => sprite("dig_treasure_gem", "", { width: 80, height: 80 });
