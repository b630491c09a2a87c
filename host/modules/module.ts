/** The methods that the client can call by name. Each takes one record of arguments. */
export type HostModule = Record<string, (args: any) => unknown>;
