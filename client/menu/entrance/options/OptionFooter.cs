namespace Tavrin.Client.Menu;

/// <summary>What all option screens share: the bar stands in front, with the way back over it. Without a chosen place it would show no way
/// back.</summary>
internal static class OptionFooter
{
    public static void Show(SceneObject scene)
    {
        BringInFrontOf(scene);
        Footer
            .GetFacade()
            ?.ChangeSelect(
                new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Home)
                {
                    on_back = () =>
                    {
                        scene.CloseBehindPicture();
                        SoundUtility.PlayMenuSE_TAPCANCEL();
                    },
                }
            );
    }

    /// <summary>The home screen's bar again, which also leads through lessons.</summary>
    public static void GiveBack(SceneObject scene)
    {
        BringInFrontOf(scene);
        Footer
            .GetFacade()
            ?.ChangeSelect(PitBoxScene.GetFacade().OrNull()?.Keys ?? new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Home));
    }

    private static void BringInFrontOf(SceneObject scene)
    {
        if (SceneStock.GetSceneObject(SceneID.Footer) is { } bar)
            bar.IsFrontOf = scene.SceneID;
    }
}

/// <summary>Pictures of which one shows the state of a setting.</summary>
internal static class SettingImages
{
    /// <summary>Off, on.</summary>
    public static void Show(this Image[] images, bool is_on) => images.ShowOnly(is_on ? 1 : 0);

    public static void ShowOnly(this Image[] images, int index)
    {
        for (int i = 0; i < images.Length; i++)
            images[i].Enabled = i == index;
    }
}
