import { ServiceError } from "../../http";
import type { World } from "../world";

const allowed = 8;
const pause = 5 * 60 * 1000;

/** Stops whoever tries one password after the other. */
export class PasswordTries {
  private readonly wrong = new Map<string, { count: number; ends: number }>();

  constructor(private readonly world: World) {}

  /** Refuses a wrong password, and for a pause any password after too many wrong ones. */
  check(employeeId: string, isRight: boolean, refusal: string): void {
    const now = this.world.settings.now();
    const known = this.wrong.get(employeeId);
    const count = known && known.ends > now ? known.count : 0;
    if (count >= allowed) throw new ServiceError(400, "密码错误次数过多，请5分钟后再试");
    if (isRight) {
      this.wrong.delete(employeeId);
      return;
    }
    this.wrong.set(employeeId, { count: count + 1, ends: now + pause });
    throw new ServiceError(400, refusal);
  }
}
