/** Files as an input element holds them. */
export interface PickedFiles {
  files: ArrayLike<File>
}
