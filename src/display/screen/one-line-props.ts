export interface OneLineProps {
  size: number;
  weight: 'heavy';
  children: string;
}
