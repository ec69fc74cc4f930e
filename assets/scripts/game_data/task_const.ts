/** How far the player is with a task. The guide's table carries these numbers. */
enum TaskState {
  Unactivated = 1,
  Activated = 2,
  Completed = 3,
  Received = 4,
}

export const TaskConst = { TaskState };
