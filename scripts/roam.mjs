// npm run roam -- MINUTES [SEED]: lives through new days in the simulated clinic, and tells which laws were broken.
import { installPackages, tool } from "./install.mjs";

installPackages();
const [minutes = "10", seed = ""] = process.argv.slice(2);
tool("vitest", ["run", "--project=clinic", "testing/clinic/clinic.test.ts", "--silent=false", "--reporter=dot"], {
  env: { ...process.env, ROAM_MINUTES: minutes, ...(seed && { ROAM_SEED: seed }) },
});
