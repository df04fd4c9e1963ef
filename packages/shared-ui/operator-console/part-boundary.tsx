import { Component, type ReactNode } from "react";

type PartBoundaryProps = { readonly children: ReactNode };

/**
 * Leaves out a part of the page that can't be drawn. Without it, React would remove the whole page. The part is drawn
 * again with the next data.
 */
export class PartBoundary extends Component<PartBoundaryProps, { readonly hasFailed: boolean }> {
  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override state = { hasFailed: false };

  override componentDidUpdate({ children }: PartBoundaryProps) {
    if (this.state.hasFailed && children !== this.props.children) this.setState({ hasFailed: false });
  }

  override render() {
    return this.state.hasFailed ? null : this.props.children;
  }
}
