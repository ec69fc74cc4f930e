/*
 * The framework's modules in the order in which they load, which is also the order in which the boot starts
 * them. A new module adds its line behind those that it needs.
 */
import "./macro";
import "./js_extents";
import "./core_module";
import "./default_config";
import "./engine";
import "./id_generate";
import "./com_utils";
import "./encode_decode";
import "./system_info";
import "./timer";
import "./relax";
import "./global_ability";
import "./game_manager";
import "./business";
import "./debug";
import "./console_tool";
import "./error_module";
