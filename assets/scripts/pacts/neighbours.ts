import { neighbour } from "#scripts/client_core/business";

/** Sells the card that comes with auto-sign; missing while its feature is. */
interface Welfares {
  isCanOpenPrivilegeCard(): boolean;
}

export const welfares = () => neighbour<Welfares>("GameDataWelfares");
