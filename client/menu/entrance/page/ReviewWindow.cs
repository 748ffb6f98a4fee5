namespace Tavrin.Client.Menu;

/// <summary>Asks for a review in the store. This version asks nobody; whoever calls goes on at once.</summary>
public static class ReviewWindow
{
    public enum UserSelection
    {
        NotSelected,
        Review,
        NotReview,
        DefectReport,
    }

    public static bool NeedsOpenReviewWindow() => false;

    public static Ui.SelectDialog? OpenReviewWindowIfNeeds(Action? on_close, RectTransform? parent = null)
    {
        on_close?.Invoke();
        return null;
    }
}
