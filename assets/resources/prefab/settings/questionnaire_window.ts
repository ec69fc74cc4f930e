import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 688;
const HEIGHT = 1120;

export default () =>
  popUp("questionnaire_window", "i18n_8000303", { width: WIDTH, height: HEIGHT, ribbon: "green" }, [
    inner("page", { bottom: 30, width: WIDTH - 56, height: HEIGHT - 100 }),
  ]);
