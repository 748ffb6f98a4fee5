namespace Tavrin.Client.Ui;

/// <summary>Is heard like any key when it opens and closes.</summary>
public sealed class DropdownSE : Dropdown
{
    public override void OnPointerClick(PointerEvent e)
    {
        if (CanBePressed)
            SoundStock.OnTapped(App.Current.Clock.FrameNumber);
        base.OnPointerClick(e);
    }
}
