import table from "./regions.json";

/**
 * Administrative codes and names of regions, by the code of the region that contains them. Provinces are under
 * "100000".
 */
export const regions: Record<string, Record<string, string>> = table;
