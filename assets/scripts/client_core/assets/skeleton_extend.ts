import { Skeleton } from "#engine/widgets/skeleton";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

Skeleton.getStepSeconds = () => SystemInfo.spineCustomInterval;
