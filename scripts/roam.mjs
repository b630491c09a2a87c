// npm run roam -- MINUTES [SEED]: lives through new days in the simulated clinic, and tells which laws were broken.
// npm run roam -- "cashier: 收费 → 孙国强" …: shows what is on the screen after a story, one line for each person.
import { installPackages, tool } from "./install.mjs";

installPackages();
const args = process.argv.slice(2);
const [minutes = "10", seed = ""] = args;
const isStory = Number.isNaN(Number(minutes));
const task = isStory ? { ROAM_STORY: args.join("\n") } : { ROAM_MINUTES: minutes, ...(seed && { ROAM_SEED: seed }) };
tool("vitest", ["run", "--project=clinic", "testing/clinic/clinic.test.ts", "--silent=false", "--reporter=dot"], {
  env: { ...process.env, ...task },
});
