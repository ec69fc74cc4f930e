/** Percentage in a bonus: "10%" for "AttackProp:10%:9". */
export const getBonusPercentage = (bonus = "") => bonus.split(":")[1] ?? "";
