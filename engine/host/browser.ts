import { vault } from "../storage";
import { host, hostEvents } from "./host";
import { askOnSheet } from "./sheet";
import { StandInApp } from "./stand_in_app";

/** Connects the game with the browser around it. The game starts when this is done. */
export async function startHost() {
  document.addEventListener("visibilitychange", () => hostEvents.emit(document.hidden ? "hide" : "show"));
  window.addEventListener("error", ({ error, message }) => hostEvents.emit("error", error ?? { message }));
  window.addEventListener("unhandledrejection", ({ reason }) => hostEvents.emit("error", reason));
  host.call = new StandInApp(askOnSheet).call;
  await vault.open();
}
