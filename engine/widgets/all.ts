// The engine's components, which prefabs refer to by name. The layout must be imported before the renderer
// starts, because both run at the end of a frame, in order of registration.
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
