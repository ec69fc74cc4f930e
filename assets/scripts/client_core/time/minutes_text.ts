import { twoDigits } from "#scripts/client_core/modules/two_digits";

/** "62:05": minutes go on beyond the hour. */
export const minutesText = (seconds: number) =>
  `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(Math.floor(seconds % 60))}`;
