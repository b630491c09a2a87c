import { apiRoot, type Service } from "./app";
import type { Json } from "./http";
import { type ClinicKey, exampleClinics, examplePeople, type PersonKey } from "./world/people/example-people";
import { People } from "./world/people/people";
import { Sessions } from "./world/people/sessions";

/** A refused request, as tests see it. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly error: { code: number; message: string; detail?: any },
  ) {
    super(`${status}: ${error.message}`);
  }
}

/** A client that calls the service's API in tests. Answers the `data` of the reply, or rejects with a `Refusal`. */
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

/** A client that is signed in as one of the example people, in the given clinic or else their first one. */
export function signIn(service: Service, person: PersonKey, clinic?: ClinicKey) {
  const people = service.world.store(People);
  const employeeId = examplePeople[person].id;
  const member = clinic ? people.member(employeeId, exampleClinics[clinic].clinicId) : people.worksOf(employeeId)[0];
  if (!member) throw new Error(`${person} doesn't work there`);
  return client(service, service.world.store(Sessions).open(member).token);
}
