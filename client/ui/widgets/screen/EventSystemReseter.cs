namespace Tavrin.Client.Ui;

/// <summary>Lets go of all that is pressed, after a change of scenes.</summary>
public sealed class EventSystemReseter : Component
{
    protected override void OnCreated() => ResetEvent();

    public static void ResetEvent() => App.Current.Interface.ReleaseAll();
}
