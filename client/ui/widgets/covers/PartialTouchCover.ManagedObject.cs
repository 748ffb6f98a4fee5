/*
 * Moves one object above the cover and later undoes it. Enable lifts either the source itself or a
 * copy, makes its button react to clicks and, if asked, lets a click end the cover; Disable takes
 * all that back. SourceParent and TargetObject hold the lifted state between the two calls, and
 * both are null again after Disable, so the pair can be repeated as often as the cover steps aside
 * and returns.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

public sealed partial class PartialTouchCover
{
    /// <summary>One object that is lifted above the cover: itself, or a copy that does the same.</summary>
    private sealed class ManagedObject(GameObject source, bool is_reference, bool is_truncate_children, Animator? parent_animator)
    {
        /// <summary>
        /// The button's own event type, kept while Click stands in for it. It matters most for a
        /// lifted source, which lives on afterwards.
        /// </summary>
        private ButtonEx.EventType m_button_event;
        private Action? m_destroy_cover;

        public GameObject Source => source;
        public Animator? ParentAnimator => parent_animator;
        public Transform? SourceParent { get; private set; }
        public GameObject? TargetObject { get; private set; }

        /// <param name="has_settled">What is still on its way in may come from outside of the window.</param>
        public bool IsInReach(bool has_settled) =>
            source.IsAlive()
            && source.ActiveInHierarchy
            && (
                !has_settled
                || source.RectTransform is { } place
                    && App.Current.Interface.ScreenPlace(place).Center is var at
                    && new Rect(0, 0, App.Current.Window.Width, App.Current.Window.Height).Contains(at)
            );

        public void Enable(RectTransform? node, PartialTouchCover? ends)
        {
            // A known parent means that it is lifted already. Going on would store the cover's
            // node as the parent to return to.
            if (SourceParent is not null || source == null)
                return;
            SourceParent = source.Transform.Parent;
            TargetObject = is_reference ? source : Copy();
            TargetObject.Transform.SetParent(node);
            if (!is_reference)
                AlignAnimators(TargetObject);
            // Read after the choice between source and copy, so the change lands on the object
            // that is really touched.
            if (TargetObject.GetComponent<ButtonEx>() is { } button)
            {
                m_button_event = button.ButtonEventType;
                button.ButtonEventType = ButtonEx.EventType.Click;
            }
            if (ends is null || TargetObject.GetComponent<Button>() is not { } clicked)
                return;
            // Leaves the canvas first and is destroyed then, so the hierarchy no longer holds the
            // cover, whenever the destruction itself takes place.
            m_destroy_cover = () =>
            {
                ends.Transform.SetParent(null, keepWorldPlacement: false);
                Destroy(ends.GameObject);
            };
            // A copy shares its Clicked list with the source, so this listener lands on the
            // source's button as well. That is why Disable has to remove it.
            clicked.Clicked.AddListener(m_destroy_cover);
        }

        public void Disable()
        {
            // Never lifted, or destroyed meanwhile: nothing can be put back, but clearing both
            // marks lets Enable lift the source again.
            if (!TargetObject.IsAlive())
            {
                TargetObject = null;
                SourceParent = null;
                return;
            }
            if (m_destroy_cover is not null)
                TargetObject.GetComponent<Button>()?.Clicked.RemoveListener(m_destroy_cover);
            m_destroy_cover = null;
            if (TargetObject.GetComponent<ButtonEx>() is { } button)
                button.ButtonEventType = m_button_event;
            if (is_reference)
                TargetObject.Transform.SetParent(SourceParent);
            else
            {
                // The borrowed children have to go home before the copy is destroyed, or they
                // would be lost with it.
                if (is_truncate_children && source != null)
                    MoveChildren(TargetObject.Transform, source.Transform);
                TargetObject.Transform.SetParent(null, keepWorldPlacement: false);
                Destroy(TargetObject);
            }
            TargetObject = null;
            SourceParent = null;
        }

        private GameObject Copy()
        {
            // Made beside the source, under the same parent, so that the local scale taken over
            // below means the same size.
            GameObject copy = Instantiate(source, source.Transform.Parent);
            if (copy.RectTransform is { } place && source.RectTransform is { } from)
            {
                // With both anchors on one point the size no longer depends on the parent: a
                // source of 200 by 80 gives a copy of 200 by 80 under a node of any size.
                place.AnchorMin = place.AnchorMax = new Vector2(0.5f); // it doesn't grow with the cover
                place.SetSize(from.Rect.Size);
            }
            (copy.Transform.LocalScale, copy.Transform.Position) = (source.Transform.LocalScale, source.Transform.Position);
            if (is_truncate_children)
            {
                // The copied children are thrown away and the real ones move in, so code that
                // holds references to them still changes what is seen.
                copy.RemoveChildren();
                MoveChildren(source.Transform, copy.Transform);
            }
            // One list for both: a click on the copy runs what the source's owner has added.
            if (source.GetComponent<Button>() is { } original && copy.GetComponent<Button>() is { } twin)
                twin.Clicked = original.Clicked;
            return copy;
        }

        private static void MoveChildren(Transform from, Transform to)
        {
            // Works on a snapshot, since SetParent changes the list of children that is being
            // walked.
            foreach (Transform child in from.Children.ToArray())
                child.SetParent(to, keepWorldPlacement: false);
        }

        private void AlignAnimators(GameObject copy)
        {
            Animator[] from = source.GetComponentsInChildren<Animator>(true),
                to = copy.GetComponentsInChildren<Animator>(true);
            // Animators are paired by index, which needs equal counts. Children that moved into
            // the copy can make them differ: one left on the source against two in the copy. The
            // copy then plays from its own start.
            if (from.Length != to.Length)
                return;
            for (int i = 0; i < from.Length; i++)
            {
                AnimatorStateInfo state = from[i].GetState();
                // Puts the copy into the same state at the same point, say 0.4 of the way through;
                // the step of zero length applies it without moving time on.
                to[i].Play(state.FullPathHash, 0, state.NormalizedTime);
                to[i].Advance(0);
            }
        }
    }
}
