namespace Tavrin.Client.Menu;

/// <summary>First step of a transfer at the title: is there an account to take over?</summary>
public sealed class TakeoverConfirm : Component
{
    public const string TEMPLATE_PATH = "Menu/Entrance/TakeoverConfirm";

    public void OnOk()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Widget.Make<TakeoverSelectSNS>(TakeoverSelectSNS.TEMPLATE_PATH, Transform.Parent);
        Destroy(GameObject);
    }

    public void OnCancel()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        this.CloseWithAnimation();
    }
}
