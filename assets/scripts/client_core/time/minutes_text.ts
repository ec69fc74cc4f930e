import { toTwoDigits } from "#scripts/client_core/modules/two_digits";

/** Formats a duration as "62:05". The minutes may exceed an hour. */
export const formatMinutes = (seconds: number) =>
  `${toTwoDigits(Math.floor(seconds / 60))}:${toTwoDigits(Math.floor(seconds % 60))}`;
