namespace Tavrin.Client.Ui;

/// <summary>Draws nothing and catches touches.</summary>
public sealed class TransparentGraphic : TouchArea;
