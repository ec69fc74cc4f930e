import { ViewFactoryClass } from "./view_factory";

/** Opens the full-screen pages of the hall. */
export const GameViewFactory = ViewFactoryClass.create("GameViewFactory");

GameViewFactory.setRootPath("view");
