import { field } from "#kit/bars";
import { label } from "#kit/build";
import { button } from "#kit/buttons";
import { popUp } from "#kit/windows";

const WIDTH = 620;

export default () =>
  popUp("debug_input_window", "", { width: WIDTH, height: 340, y: 260, hideClose: true }, [
    label("title:lab", "输 入", "heading", { top: 30, width: WIDTH - 60, height: 76 }),
    field("input:edi", "请输入", { y: 20, width: WIDTH - 72, maxLength: 200 }),
    button("cancel:but", "blue", "取 消", { x: -138, bottom: 32, width: 252, height: 92 }),
    button("confirm:but", "green", "确 认", { x: 138, bottom: 32, width: 252, height: 92 }),
  ]);
