/*
 * Keeps sign-ins in memory by token. An employee gets one with a clinic from open or one without
 * from openWithoutClinic; requests then pass their token to find or require, which ignore expired
 * ones. Expiry can be moved on with extend, and end removes the token and cuts its push
 * connection.
 */
import { ServiceError } from "../../http";
import { newId } from "../../ids";
import type { World } from "../world";
import type { Clinic, Employee, Member } from "./people";

const lifetime = 7 * 24 * 60 * 60 * 1000;

/** The sign-in that a token belongs to. Without a clinic, it can only be used to choose one. */
export interface SignIn {
  token: string;
  employee: Employee;
  clinic?: Clinic;
  member?: Member;
  expires: number;
}

export interface Session extends SignIn {
  clinic: Clinic;
  member: Member;
}

/**
 * Checks the clinic alone, which suffices because open sets clinic and member together.
 */
export const hasClinic = (signIn: SignIn): signIn is Session => !!signIn.clinic;

export class Sessions {
  private readonly signIns = new Map<string, SignIn>();
  /** the clinic that each employee used last */
  private readonly lastClinics = new Map<string, { member: Member; created: Date }>();

  constructor(private readonly world: World) {}

  open(member: Member): Session {
    const { employee, clinic } = member;
    // Stays after end, so the last clinic is still known at the next sign-in.
    this.lastClinics.set(employee.id, { member, created: this.world.now() });
    return this.keep({ token: newId(), employee, clinic, member, expires: this.nextExpiry() });
  }

  openWithoutClinic(employee: Employee): SignIn {
    return this.keep({ token: newId(), employee, expires: this.nextExpiry() });
  }

  find(token: string | undefined): SignIn | undefined {
    const signIn = token ? this.signIns.get(token) : undefined;
    return signIn && signIn.expires > this.world.settings.now() ? signIn : undefined;
  }

  /** Finds a token's sign-in. Otherwise answers 401, which signs the client out. */
  require(token: string | undefined): SignIn {
    const signIn = this.find(token);
    if (!signIn) throw new ServiceError(401, "登录已失效，请重新登录");
    return signIn;
  }

  /**
   * Changes the stored object itself. It doesn't check the old expiry, so pass a sign-in that find
   * or require has just returned.
   */
  extend(signIn: SignIn): void {
    signIn.expires = this.nextExpiry();
  }

  end(signIn: SignIn): void {
    this.signIns.delete(signIn.token);
    this.world.push.disconnect(signIn.token);
  }

  endAll(employee: Employee): void {
    // Compares objects, not ids, so this needs the Employee that People holds.
    for (const signIn of [...this.signIns.values()]) if (signIn.employee === employee) this.end(signIn);
  }

  lastClinic(employeeId: string) {
    return this.lastClinics.get(employeeId);
  }

  private keep<T extends SignIn>(signIn: T): T {
    this.signIns.set(signIn.token, signIn);
    return signIn;
  }

  private nextExpiry(): number {
    return this.world.settings.now() + lifetime;
  }
}
