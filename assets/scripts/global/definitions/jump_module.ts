import { BusinessModuleCreate } from "#scripts/client_core/modules/business";

/**
 * Optional callbacks that report to the caller of a jump whether the feature has opened, and when it closes.
 */
export interface JumpExtra {
  /**
   * Called before anything opens, with the result of the check. 0: the target opens now. The meaning of other
   * codes depends on the feature: it is disabled or locked, or the requested part isn't available. The
   * message may say how to unlock it.
   */
  onJumpCheck?(code: number, message?: string): void;
  onViewOpened?(): void;
  onViewClosed?(): void;
}

export interface JumpHandler {
  onHandleJump(data: unknown, extra?: JumpExtra): void;
}

/** Targets of `Jump` whose features decide themselves whether to open. */
class JumpModuleClass extends BusinessModuleCreate("JumpModule") {
  targetHandlers = new Map<string, JumpHandler>();

  registerTarget(target: string, handler: JumpHandler) {
    this.targetHandlers.set(target, handler);
  }

  unregisterTarget(target: string) {
    this.targetHandlers.delete(target);
  }

  getJumpHandle(target: string) {
    return this.targetHandlers.get(target);
  }

  handleJump(target: string, data?: unknown, extra?: JumpExtra) {
    const handler = this.getJumpHandle(target);
    if (!handler) throw new Error(`No handler registered for target: ${target}`);
    handler.onHandleJump(data, extra);
  }
}

export const JumpModule = JumpModuleClass.initInstance(JumpModuleClass);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    JumpModule: JumpModuleClass;
  }
}
