/**
 * Sorts file names into four kinds by suffix; the enum's members are also the keys of the suffix
 * table, so a new kind won't compile without its list there.
 */
export enum FileType {
  image = "image",
  video = "video",
  audio = "audio",
  document = "document",
}

/** The lower-case suffixes of each type's file names. */
export const fileTypeMap: Readonly<Record<FileType, readonly string[]>> = {
  [FileType.image]: ["jpg", "jpeg", "png", "gif", "bmp", "webp", "heic", "svg"],
  [FileType.video]: ["mp4", "mov", "m4v", "avi", "mkv", "webm", "3gp"],
  [FileType.audio]: ["mp3", "m4a", "aac", "wav", "amr", "ogg"],
  [FileType.document]: ["pdf", "doc", "docx", "xls", "xlsx", "ppt", "pptx", "txt", "csv"],
};
