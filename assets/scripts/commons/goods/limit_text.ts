/** How many are left of those that one may have; 0 or less of these stands for no limit. */
export const limitText = (left: number, most: number) =>
  most > 0 ? `i18n_644 ${Math.max(0, left)}/${most}` : "i18n_766";
