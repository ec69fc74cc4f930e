import { sliced } from "#kit/build";

/** Divides two servers in a list. */
export default () => sliced("server_line", "images/kit/divider", { width: 380, height: 8, opacity: 90 });
