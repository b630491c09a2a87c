/** The way in which a patient has found the clinic. It can be divided further. */
export interface VisitSource {
  id: string;
  name: string;
  level: number;
  parentId?: string;
  children?: VisitSource[];
}

const source = (id: string, name: string, ...below: [id: string, name: string][]): VisitSource => ({
  id: `visit-source-${id}`,
  name,
  level: 1,
  ...(below.length > 0 && {
    children: below.map(([child, text]) => ({
      id: `visit-source-${child}`,
      name: text,
      level: 2,
      parentId: `visit-source-${id}`,
    })),
  }),
});

/** The first three refer to people, who are named in the registration. */
export const visitSources: VisitSource[] = [
  source("doctor", "医生推荐"),
  source("staff", "员工推荐"),
  source("customer", "顾客推荐"),
  source("online", "网络平台", ["map", "地图导航"], ["video", "短视频"]),
  source("health-day", "义诊活动", ["community", "社区"], ["school", "学校"]),
  source("passing", "路过"),
];

export const visitSource = (id: string | undefined): VisitSource | undefined =>
  visitSources.flatMap((one) => [one, ...(one.children ?? [])]).find((one) => one.id === id);
