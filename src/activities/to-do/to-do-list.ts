import type { TodoEntry } from '../../messages/room-to-dos'

export const ToDoStatus = { notSeen: 1, seen: 2, done: 3 }

/** What was heard of to-dos since their list was loaded, and what the user did himself, by to-do. */
export type ToDoNews = Readonly<Record<number, TodoEntry>>

/** Status and count only grow, so that neither may be older than what is known. */
const withNews = (entry: TodoEntry, { todoStatus = 0, todoFinishNum = 0 }: TodoEntry) => ({
  ...entry,
  todoStatus: Math.max(entry.todoStatus ?? 0, todoStatus),
  todoFinishNum: Math.max(entry.todoFinishNum ?? 0, todoFinishNum),
})

export const addNews = (news: ToDoNews, entry: TodoEntry): ToDoNews => ({
  ...news,
  [entry.todoId]: withNews(news[entry.todoId] ?? { todoId: entry.todoId }, entry),
})

/** What the room shows, the newest first. Managers go on seeing what they have done. */
export const openToDos = (
  list: readonly TodoEntry[],
  news: ToDoNews,
  manages: boolean,
): TodoEntry[] =>
  list
    .filter(({ todoStatus }) => todoStatus !== 0)
    .map((entry) => withNews(entry, news[entry.todoId] ?? entry))
    .filter(({ todoStatus }) => manages || todoStatus !== ToDoStatus.done)
