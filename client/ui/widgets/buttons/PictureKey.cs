namespace Tavrin.Client.Ui;

/// <summary>A key whose face is a picture below it: that darkens while the key is pressed.</summary>
public sealed class PictureKey : Component, IPressLook
{
    private static readonly Color s_pressed = Color.Parse("B8B8B8");

    public void ShowPressed(bool is_pressed) =>
        GetComponentInChildren<Image>(includeInactive: true)?.Color = is_pressed ? s_pressed : Color.White;
}
