import { expect, it } from "vitest";
import { clock } from "#engine/clock";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameEntity } from "#scripts/entity/game_entity";
import { openHall } from "../hall/open_hall";

it("the badge appears with a reward, and disappears when it is claimed or expires", async () => {
  const hall = await openHall();
  const isLit = () => Boolean(RedDotSystem.getInstance().getRedDot(RedDotKey.Mail));
  expect(isLit()).toBe(false);
  const mail = Object.assign(new GameEntity.GameMail(), { MailID: 1, ExpireTime: clock.now() + 1e6 });
  mail.MailRewards.add(11011001, Object.assign(new GameEntity.GameItem(), { ItemId: 11011001, Count: 5 }));
  hall.record.MailMgr.Mails.add(1, mail);
  await hall.sync();
  expect(isLit()).toBe(true);
  mail.GetState = 1;
  await hall.sync();
  expect(isLit()).toBe(false);

  // The client has to notice by itself that the mail expires, because the server doesn't notify it.
  Object.assign(mail, { GetState: 0, ExpireTime: clock.now() + 1000 });
  await hall.sync();
  expect(isLit()).toBe(true);
  await hall.play(1.2);
  expect(isLit()).toBe(false);
});
