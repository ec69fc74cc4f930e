import { Contract } from "./gamedata_contract";

/** "[S] or above"; empty for no grade. */
export function gradeText(gradeId: number) {
  const grade = Contract.ContractColorPoolConfigData.getOne(gradeId);
  return grade ? `i18n_934(${grade.attrColor})` : "";
}
