namespace Tavrin.Client.Ui;

/// <summary>Makes widgets from their templates.</summary>
public static class Widget
{
    /// <summary>A copy of the template, below a parent with its local placement when one is given; null when there is no such
    /// widget.</summary>
    public static T? Make<T>(string path, Transform? parent = null)
        where T : Component
    {
        if (App.Current.Assets.Load<GameObject>(path) is not { } template)
            return null;
        GameObject made = EngineObject.Instantiate(template, parent);
        if (made.GetComponent<T>() is { } widget)
            return widget;
        Log.Once(LogLevel.Error, $"{path} has no {typeof(T).Name}");
        return null;
    }

    /// <summary>Below the parent of an argument record, if it has one.</summary>
    public static void PlaceBelow(this Component widget, Transform? parent)
    {
        if (parent != null)
            widget.Transform.SetParent(parent, keepWorldPlacement: false);
    }

    /// <summary>A plate on which a tap does nothing shows no press either.</summary>
    public static void AnswerTaps(this Component plate, bool answers)
    {
        if (plate.GetComponent<ButtonEx>() is { } button)
            button.Enabled = answers;
    }

    /// <summary>Shows a label with a text, or hides it when there is none.</summary>
    public static void ShowText(this Label? label, string? text)
    {
        if (!label.IsAlive())
            return;
        label.GameObject.SetActive(!string.IsNullOrEmpty(text));
        label.Text = text ?? "";
    }

    /// <summary>Replaces all run-time listeners.</summary>
    public static void SetListener(this EventList events, Action? listener)
    {
        events.RemoveAllListeners();
        if (listener is not null)
            events.AddListener(listener);
    }
}
