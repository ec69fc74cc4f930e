import { ViewFactoryClass } from "./view_factory";

/** Opens the full-screen pages of the hall. A memory warning doesn't destroy closed pages. */
export const GameViewFactory = ViewFactoryClass.create("GameViewFactory");

GameViewFactory.setRootPath("view");
