import { apiRoot, type Service } from "./app";
import type { Json } from "./http";
import { type ClinicKey, exampleClinics, examplePeople, type PersonKey } from "./world/people/example-people";
import { People } from "./world/people/people";
import { Sessions } from "./world/people/sessions";

/** What a test reads of a refusal. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly error: { code: number; message: string; detail?: any },
  ) {
    super(`${status}: ${error.message}`);
  }
}

/** Calls a service's API as one client would. Answers the reply's data, rejects with a `Refusal`. */
export function client(service: Service, token = "") {
  const send = async (method: string, path: string, body?: unknown): Promise<any> => {
    const reply = await service.fetch(
      new Request(`http://localhost${apiRoot}/${path}`, {
        method,
        headers: { "x-app-token": token, "content-type": "application/json" },
        ...(body !== undefined && { body: JSON.stringify(body) }),
      }),
    );
    const json = (await reply.json()) as Json;
    if (!reply.ok) throw new Refusal(reply.status, json.error);
    return json.data;
  };
  return {
    token,
    get: (path: string) => send("GET", path),
    post: (path: string, body?: unknown) => send("POST", path, body),
    put: (path: string, body?: unknown) => send("PUT", path, body),
    delete: (path: string, body?: unknown) => send("DELETE", path, body),
  };
}

/** A client of one of the example people, signed in to the first of their clinics or the one named. */
export function signIn(service: Service, person: PersonKey, clinic?: ClinicKey) {
  const people = service.world.store(People);
  const employeeId = examplePeople[person].id;
  const member = clinic ? people.member(employeeId, exampleClinics[clinic].clinicId) : people.worksOf(employeeId)[0];
  if (!member) throw new Error(`${person} doesn't work there`);
  return client(service, service.world.store(Sessions).open(member).token);
}
