import { Component, type ReactNode } from 'react'

interface ErrorBoundaryProps {
  /** Shown once something inside has failed to draw. */
  fallback: ReactNode
  /** What is drawn: when it changes, it is tried again. */
  subject?: unknown
  /** Begins anew at once, unless the beginning itself has failed. */
  isRestarting?: boolean
  children: ReactNode
}

export class ErrorBoundary extends Component<ErrorBoundaryProps, { hasFailed: boolean }> {
  static getDerivedStateFromError = () => ({ hasFailed: true })
  override state = { hasFailed: false }

  override componentDidUpdate(props: ErrorBoundaryProps, before: { hasFailed: boolean }) {
    const { subject, isRestarting } = this.props
    const isTriedAgain = subject !== props.subject || (isRestarting && !before.hasFailed)
    if (this.state.hasFailed && isTriedAgain) this.setState({ hasFailed: false })
  }

  override render() {
    return this.state.hasFailed ? this.props.fallback : this.props.children
  }
}
