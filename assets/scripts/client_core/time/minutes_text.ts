import { twoDigits } from "#scripts/client_core/modules/two_digits";

/** Formats a duration as "62:05". The minutes may exceed an hour. */
export const minutesText = (seconds: number) =>
  `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(Math.floor(seconds % 60))}`;
