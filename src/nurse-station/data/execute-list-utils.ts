export class ExecuteListUtils {
  /** Keeps what was chosen before when the list of what can be executed is made anew. */
  static fillCanExecuteListUtils<Form, Items>(oldList: ReadonlyMap<Form, Items>, fillToList: Map<Form, Items>) {
    for (const [form, items] of oldList) if (fillToList.has(form)) fillToList.set(form, items);
    return fillToList;
  }
}
