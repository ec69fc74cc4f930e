// Every component that the data of a prefab can name. The layout must be there before the picture starts: both
// work at the end of a frame, in the order in which they came.
import "./align";
import "./animation";
import "./audio_source";
import "./button";
import "./camera";
import "./canvas";
import "./edit_box";
import "./graphics";
import "./input_blocker";
import "./label";
import "./layout";
import "./mask";
import "./opacity";
import "./page_view";
import "./particles";
import "./progress_bar";
import "./rich_text";
import "./scroll_view";
import "./skeleton";
import "./slider";
import "./sprite";
import "./still";
import "./toggle";
import "./toggle_container";
