using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Tavrin.Client.Menu;

/// <summary>
/// What a screen waits for before it goes on. Everything is asked for at once; the wait ends when all is there, or with the first that
/// fails. It then leads the player out of the screen that it was made for, and whoever waits only has to stop:
/// <code>
/// var needs = new Needs(m_scene_object);
/// needs.Table(UserDataHolder.MachineList);
/// yield return needs.Wait();
/// if (needs.HasFailed) yield break;
/// </code>
/// </summary>
/// <param name="screen">Whom a failure concerns; none leaves it to the caller.</param>
/// <param name="go_back">Its own way out, see <see cref="MenuScreen.TakeWayBack"/>.</param>
public sealed class Needs(SceneObject? screen, Func<bool>? go_back = null)
{
    private enum State
    {
        Awaited,
        There,
        Lost,
    }

    private readonly List<Func<State>> m_awaited = [];
    private readonly Queue<IEnumerator> m_steps = [];
    private readonly List<Action> m_bars = [];
    private bool m_is_left;

    public bool HasFailed { get; private set; }

    /// <summary>What the opener hands over first. Without it the screen has nothing to show: it stops gathering, and the player is led
    /// out.</summary>
    public bool Given<T>(object?[] arg, [MaybeNullWhen(false)] out T given)
    {
        bool is_given = arg.FirstOrDefault() is T;
        given = is_given ? (T)arg[0]! : default;
        if (!is_given)
            m_awaited.Add(static () => State.Lost);
        return is_given;
    }

    /// <summary>The player's tables, refreshed if they are out of date. After a failed refresh the old contents do.</summary>
    public void Table(params IEnumerable<UserDataBase> tables)
    {
        foreach (UserDataBase table in tables)
        {
            if (table.NeedsSynchronize() && !table.IsSynchronizing())
                table.Synchronize();
            m_awaited.Add(() =>
                table.IsSynchronized() ? State.There
                : table.IsSynchronizing() ? State.Awaited
                : State.Lost
            );
        }
    }

    /// <summary>A companion; none is there already.</summary>
    public void Scene(SceneRequest? request)
    {
        if (request is not null)
            m_awaited.Add(() =>
                request.IsRefused ? State.Lost
                : request.isDone ? State.There
                : State.Awaited
            );
    }

    /// <summary>An answer without which the screen can't go on: false means that it has failed.</summary>
    public void Answer(Action<Action<bool>> ask)
    {
        State state = State.Awaited;
        ask(is_there => state = is_there ? State.There : State.Lost);
        m_awaited.Add(() => state);
    }

    /// <summary>An answer that the screen can do without.</summary>
    public void Answer(Action<Action> ask) => Answer((Action<bool> done) => ask(() => done(true)));

    /// <summary>Anything else that comes true by itself.</summary>
    public void Until(Func<bool> is_there) => m_awaited.Add(() => is_there() ? State.There : State.Awaited);

    /// <summary>The bar at the bottom, and what this screen puts into it when everything is there.</summary>
    public void Footer(Func<Footer.ChangeSelectInfo> info) =>
        Footer(() =>
        {
            Menu.Footer.GetFacade()?.ChangeSelect(info());
        });

    public void Footer(Action set_up) => Bar(Menu.Footer.AddScene(), set_up);

    public void Footer(Footer.ChangeSelectInfo info) => Footer(() => info);

    /// <summary>Another bar than the footer: it lies in front of the screen.</summary>
    public void Bar(SceneRequest? request, Action set_up)
    {
        Scene(request);
        m_bars.Add(() =>
        {
            set_up();
            if (request?.LoadedSceneObject is { } bar && screen.IsAlive())
                bar.IsFrontOf = screen.SceneID;
        });
    }

    /// <summary>The screen doesn't come: a message that stands already leads the player elsewhere.</summary>
    public void Leave() => m_is_left = true;

    /// <summary>A step that builds on what was asked for before it. It may ask for more.</summary>
    public void Then(Action step) => Then(Once(step));

    public void Then(IEnumerator step) => m_steps.Enqueue(step);

    public IEnumerator Wait()
    {
        while (true)
        {
            while (!m_is_left && Now() == State.Awaited)
                yield return null;
            if (m_is_left)
            {
                HasFailed = true;
                yield break;
            }
            if (Now() == State.Lost)
            {
                HasFailed = true;
                if (screen.IsAlive())
                    WayOut.Take(screen, go_back);
                yield break;
            }
            if (!m_steps.TryDequeue(out IEnumerator? step))
                break;
            yield return step;
        }
        foreach (Action bar in m_bars)
            bar();
        m_bars.Clear();
    }

    private State Now()
    {
        if (ErrorTransition.IsInProgress || ExceptionBoardHolder.HasError)
            return State.Lost; // what was asked for won't come any more
        State all = State.There;
        foreach (Func<State> one in m_awaited)
        {
            State state = one();
            if (state == State.Lost)
                return state;
            if (state == State.Awaited)
                all = state;
        }
        return all;
    }

    private static IEnumerator Once(Action step)
    {
        step();
        yield break;
    }
}
