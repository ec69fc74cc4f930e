import { TIME_ONE_SEC } from "./time_const";

/** An immutable instant. Calculations return a new one. */
export class Timestamp {
  static createWithS(seconds: number) {
    return new Timestamp(seconds * TIME_ONE_SEC);
  }

  static createWithMS(milliseconds: number) {
    return new Timestamp(milliseconds);
  }

  constructor(readonly msec: number) {}

  /** Whole seconds, because they are displayed, and compared with times from the server. */
  get sec() {
    return Math.floor(this.msec / TIME_ONE_SEC);
  }

  addSec(seconds: number) {
    return new Timestamp(this.msec + seconds * TIME_ONE_SEC);
  }

  subSec(seconds: number) {
    return this.addSec(-seconds);
  }

  subTimeStamp(other: Timestamp) {
    return new Timestamp(this.msec - other.msec);
  }
}

/** A duration in seconds. */
export class Second {
  static create(seconds: number) {
    return new Second(seconds);
  }

  constructor(readonly sec: number) {}
}
