/** The share in a bonus such as "AttackProp:10%:9". */
export const shareOf = (bonus = "") => bonus.split(":")[1] ?? "";
