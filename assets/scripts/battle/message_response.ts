/** Which callback an answer has, by the id of its request. */
export const MessageResponse = {
  _command_response: {} as Record<number, string>,

  /** A later command for the same request takes its place. */
  setCommondResponse(messageId: number, name: string) {
    MessageResponse._command_response[messageId] = name;
  },
};
