namespace Tavrin.Client.Race;

/// <summary>How race displays play their states: from the start, seen in the same frame.</summary>
internal static class HudAnimation
{
    public static void PlayNow(this Animator animator, string state, int layer = 0, float from = 0)
    {
        animator.Play(state, layer, from);
        animator.Advance(0);
    }

    /// <summary>The state that the layer is in has come to its end.</summary>
    public static bool HasEnded(this Animator animator, int layer = 0) => animator.GetState(layer).NormalizedTime >= 1;

    /// <summary>Shows a sprite of a list, or hides it where the screen has one.</summary>
    public static void Show(this Ui.UIImageContainer? images, int index)
    {
        if (images == null)
            return;
        images.GameObject.SetActive(true);
        images.Index = index;
    }

    public static void Show(this Label? label, string text)
    {
        if (label == null)
            return;
        label.GameObject.SetActive(true);
        label.Text = text;
    }

    /// <summary>Gains in one colour, losses in the other, nothing in its own.</summary>
    public static void ShowSigned(this Label? label, long value, Color plus, Color minus)
    {
        if (label == null)
            return;
        label.Show(value.ToString("#,0"));
        if (value != 0)
            label.Color = value > 0 ? plus : minus;
    }

    /// <summary>Metres a second, shown as kilometres an hour. Whoever didn't finish has none.</summary>
    public static void ShowSpeed(this Label? label, float speed) =>
        label.Show(speed > 0 ? RaceUtility.RaceSpeedToString(RaceUtility.RaceSpeedMPerSForKmPerH(speed)) : "--");

    public static void Hide(this Component? element) => element.OrNull()?.GameObject.SetActive(false);

    public static void SetActive(this Component? element, bool is_shown) => element.OrNull()?.GameObject.SetActive(is_shown);
}
