import { nineSlice } from "#kit/build";

/** Divides two servers in a list. */
export default () => nineSlice("server_line", "images/kit/divider", { width: 380, height: 8, opacity: 90 });
