import table from "./regions.json";

/** Administrative codes and names: the provinces under "100000", everything else under its parent's code. */
export const regions: Record<string, Record<string, string>> = table;
