import { neighbour } from "#scripts/client_core/modules/business";

export const vip = () => neighbour("VipData");
