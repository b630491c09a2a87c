import { Storage } from "../clinic/storage";
import type { World } from "../world";

/** A drawing of a tongue, used as a photo. Returns its address. */
export function tonguePicture(world: World): string {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="300">
    <rect width="300" height="300" fill="#e9c4a8"/><ellipse cx="150" cy="90" rx="105" ry="48" fill="#7d3038"/>
    <path d="M75 85h150v80a75 85 0 0 1-150 0z" fill="#dd7f86"/><ellipse cx="150" cy="145" rx="42" ry="52" fill="#ecd0c4"/>
    <path d="M150 100v95" stroke="#c9747b" stroke-width="3"/></svg>`;
  return world.store(Storage).examplePicture("tongue", drawing);
}
