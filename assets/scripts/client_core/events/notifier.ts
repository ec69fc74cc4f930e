export { Notifier, NotifierCenter } from "./notifier_center";
