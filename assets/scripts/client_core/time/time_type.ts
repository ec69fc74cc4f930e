import { TIME_ONE_SEC } from "./time_const";

/** An instant. It never changes; whoever moves it gets another one. */
export class Timestamp {
  static createWithS(seconds: number) {
    return new Timestamp(seconds * TIME_ONE_SEC);
  }

  static createWithMS(milliseconds: number) {
    return new Timestamp(milliseconds);
  }

  constructor(readonly msec: number) {}

  /** Whole seconds: they are shown, and compared with the times that the server sends. */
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

/** A duration. */
export class Second {
  static create(seconds: number) {
    return new Second(seconds);
  }

  constructor(readonly sec: number) {}
}
