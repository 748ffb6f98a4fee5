/*
 * Holds what a note is to say and how it looks, in a record that callers fill through chained
 * setters; each setter changes the record in place and hands the same one back. Instantiate makes
 * no component from it, so its result is null whatever the record holds.
 */
namespace Tavrin.Client.Ui;

/// <summary>What an in-game note would say. Screens fill the record; notes themselves are shown by <see cref="PlatformToast"/>.</summary>
public sealed class Toast : Component
{
    public enum TextAlign
    {
        /// <summary>
        /// Stays first: as value 0 it is what a record has until SetMessageTextAlign is called.
        /// </summary>
        NoEdit,
        Left,
        Center,
        Right,
    }

    public sealed class Arg(string message, string title = "")
    {
        public string Message { get; private set; } = message;
        public string Title { get; private set; } = title;
        public float DisplayTime { get; private set; } = 1.5f;
        public string FrameType { get; private set; } = "Toast";
        public TextAlign MessageTextAlign { get; private set; }
        public RectTransform? Parent { get; private set; }

        public Arg SetMessage(string value)
        {
            Message = value;
            return this;
        }

        public Arg SetTitle(string value)
        {
            Title = value;
            return this;
        }

        public Arg SetDisplayTime(float value)
        {
            DisplayTime = value;
            return this;
        }

        public Arg SetFrameType(string value)
        {
            FrameType = value;
            return this;
        }

        public Arg SetMessageTextAlign(TextAlign value)
        {
            MessageTextAlign = value;
            return this;
        }

        public Arg SetParent(RectTransform? value)
        {
            Parent = value;
            return this;
        }
    }

    public static Toast? Instantiate(Arg arg) => null;

    /// <summary>
    /// A missing toast becomes a null game object, and that is what goes on to
    /// EngineObject.Destroy.
    /// </summary>
    public static void Destroy(Toast? toast) => EngineObject.Destroy(toast.OrNull()?.GameObject);
}
