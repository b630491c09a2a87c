/** The methods that the client calls by name, each with one argument record. */
export type HostModule = Record<string, (args: any) => unknown>;
