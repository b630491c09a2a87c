export class ExecuteListUtils {
  /** Copies the present choice into a newly made list of items that can be executed. */
  static fillCanExecuteListUtils<Form, Items>(oldList: ReadonlyMap<Form, Items>, fillToList: Map<Form, Items>) {
    for (const [form, items] of oldList) if (fillToList.has(form)) fillToList.set(form, items);
    return fillToList;
  }
}
