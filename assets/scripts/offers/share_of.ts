/** Percentage in a bonus: "10%" for "AttackProp:10%:9". */
export const shareOf = (bonus = "") => bonus.split(":")[1] ?? "";
