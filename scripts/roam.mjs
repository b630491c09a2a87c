// npm run roam -- MINUTES [SEED] [PERSON …]: lives through new days in the simulated clinic, and tells which laws were
// broken. With persons, such as "manager stockKeeper", only these work.
// npm run roam -- "cashier: 收费 → 孙国强" …: shows what is on the screen after a story, one line for each person.
import { installPackages, tool } from "./install.mjs";

installPackages();
const args = process.argv.slice(2);
const [minutes = "10", seed] = args.filter((arg) => !Number.isNaN(Number(arg)));
const words = args.filter((arg) => Number.isNaN(Number(arg))).join("\n");
const task = words.includes(":")
  ? { ROAM_STORY: words }
  : {
      ROAM_MINUTES: minutes,
      ...(seed && { ROAM_SEED: seed }),
      ...(words && { ROAM_PEOPLE: words.replaceAll("\n", " ") }),
    };
tool("vitest", ["run", "--project=clinic", "testing/clinic/day.test.ts", "--silent=false", "--reporter=dot"], {
  env: { ...process.env, ...task },
});
