import { gvg_city_data } from "../gvg_city_data";

/** Remembers the owners of the cities, to report changes. */
export class CityOwners {
  private readonly owners = new Map<number, number>();

  constructor() {
    for (const { cityId, GuildId } of gvg_city_data.getAllCities().values()) this.owners.set(cityId, GuildId);
  }

  /** Updates a city's owner. Returns the guild IDs before and after; 0 for none. */
  update(cityId: number) {
    const before = this.owners.get(cityId) ?? 0;
    const after = gvg_city_data.getCity(cityId)?.GuildId ?? 0;
    this.owners.set(cityId, after);
    return { before, after };
  }
}
