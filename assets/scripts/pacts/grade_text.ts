import { Contract } from "./gamedata_contract";

/** Returns a text such as "[S] or above", or "" for no grade. */
export function getGradeText(gradeId: number) {
  const grade = Contract.ContractColorPoolConfigData.getOne(gradeId);
  return grade ? `i18n_934(${grade.attrColor})` : "";
}
