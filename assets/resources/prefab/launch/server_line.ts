import { sliced } from "#kit/build";

/** Between two servers of a list. */
export default () => sliced("server_line", "images/kit/divider", { width: 380, height: 8, opacity: 90 });
