/** State of a task for the player. The tutorial's table contains these numbers. */
enum TaskState {
  Unactivated = 1,
  Activated = 2,
  Completed = 3,
  Received = 4,
}

export const TaskConst = { TaskState };
