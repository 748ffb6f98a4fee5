namespace Tavrin.Client.Menu;

/// <summary>
/// A screen that is told more than one thing when it opens: everything travels in one record.
/// <code>
/// public sealed class MenuExampleList : MenuScreen&lt;MenuExampleList.Opening&gt;
/// {
///     public sealed record Opening { public int Chosen { get; init; } }
///
///     public static SceneRequest? ChangeScene(int chosen) =>
///         SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.ExampleList, new Opening { Chosen = chosen });
///
///     protected override void Gather(Needs needs, Opening opening) => m_chosen = opening.Chosen;
/// }
/// </code>
/// </summary>
public abstract class MenuScreen<TOpening> : MenuScreen where TOpening : class, new()
{
    /// <summary>Reads the record and asks for everything that the screen shows. Who opens it with nothing gets the record's defaults.</summary>
    protected abstract void Gather(Needs needs, TOpening opening);

    protected sealed override void Gather(Needs needs, object?[] arg) => Gather(needs, arg.FirstOrDefault() as TOpening ?? new TOpening());
}
