import { core } from "#scripts/client_core/modules/core_module";

/*
 * What the game's helpers ask of tables and services that load after them. Tools and tests run without some, so
 * each is looked up when it is needed.
 */

declare module "#scripts/client_core/modules/game_tables" {
  interface GameTables {
    ItemConfigData: { getItemInfo(id: number): { itemIcon: string; goToSystem: string } | undefined };
    ResourceJumpConfigData: {
      getCfgByItemId(id: number): object | undefined;
      getOne(id: number): object | undefined;
    };
  }
}

interface Account {
  createOrder(product: object, extra?: object): void;
}

export const account = () => core.getModule("SDK", false) as Account | undefined;
