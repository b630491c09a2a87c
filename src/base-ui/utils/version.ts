type VersionFields = Partial<Pick<Version, "major" | "minor" | "revision" | "build">>;

/** A version such as "2.5.2.0100"; missing parts count as 0. */
export class Version {
  major: number;
  minor: number;
  revision: number;
  build: number;

  /** Whether a text is a version: digits and dots only. */
  static isValid(text: unknown): text is string {
    return typeof text === "string" && /^\d+(\.\d+)*$/.test(text);
  }

  constructor(source: string | VersionFields = {}) {
    const fields = typeof source === "string" ? parse(source) : source;
    this.major = fields.major ?? 0;
    this.minor = fields.minor ?? 0;
    this.revision = fields.revision ?? 0;
    this.build = fields.build ?? 0;
  }

  /** Negative if this version is older, 0 if equal, positive if newer. */
  compareTo(other: Version): number {
    return (
      this.major - other.major || this.minor - other.minor || this.revision - other.revision || this.build - other.build
    );
  }
}

function parse(text: string): VersionFields {
  const [major, minor, revision, build] = text.split(".").map((part) => Number.parseInt(part, 10) || 0);
  return { major, minor, revision, build };
}
