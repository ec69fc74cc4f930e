/** Pads a number to two digits, as in times and dates. */
export const toTwoDigits = (value: number) => String(value).padStart(2, "0");
