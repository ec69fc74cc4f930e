import { bus } from "#scripts/client_core/business";

/** Sells the card that comes with auto-sign; missing while its feature is. */
interface Welfares {
  isCanOpenPrivilegeCard(): boolean;
}

export const welfares = () => bus.getModule("GameDataWelfares" as string, false) as Welfares | undefined;
