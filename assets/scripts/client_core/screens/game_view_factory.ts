import { ViewFactoryClass } from "./view_factory";

/** Opens the full-screen pages of the hall. They are kept when they close, also when memory runs low. */
export const GameViewFactory = ViewFactoryClass.create("GameViewFactory");

GameViewFactory.setRootPath("view");
