/*
 * Exercises the scene hierarchy: how local and world positions convert under a rotated parent, and
 * how objects and components behave while they are activated, moved and destroyed. xUnit
 * constructs the class anew for each test, so a host is created before the test body and disposed
 * after it. Tests that count destructions run frames first. ParentChanger supplies the hard case,
 * because it moves its object from inside the lifecycle callbacks.
 */
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class SceneObjectTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AnObjectKeepsItsLocalPositionUnderANewParent()
    {
        var parent = CreateRotatedObject("parent", new Vector3(10, 0, 0));
        var child = SceneObject.Create("child");
        child.LocalPosition = new Vector3(2, 0, 1);

        // SetParent keeps the local values and lets the world position change: local (2, 0) turns
        // by 90 degrees into (0, 2), and the parent adds (10, 0).
        child.SetParent(parent);

        // The parent is rotated, so the child is above it.
        Assert.Equal(new Vector2(10, 2), RoundPosition(child.Position));
    }

    [Fact]
    public void SettingThePositionInTheWorldUpdatesTheLocalPosition()
    {
        var child = SceneObject.Create("child", CreateRotatedObject("parent", Vector3.Zero));
        // The setter has to undo the rotation of the parent: 5 units up in the world lie along the
        // parent's X axis, hence local (5, 0).
        child.Position = new Vector3(0, 5, 0);
        Assert.Equal(new Vector2(5, 0), RoundPosition(child.LocalPosition));
    }

    [Fact]
    public void AComponentIsNotifiedOnceOfItsDestruction()
    {
        var parent = SceneObject.Create("parent");
        var child = SceneObject.Create("child", parent);
        var removedComponent = parent.Add<ParentChanger>();
        var componentOfDestroyedObject = child.Add<ParentChanger>();
        // Three ways of destruction overlap here: a removed component, a child that is destroyed
        // explicitly and then again through its parent, and an immediate destruction. None may
        // repeat the notification.
        removedComponent.Remove();
        child.Destroy();
        parent.DestroyNow();
        _host.RunFrames();
        Assert.Equal(1, removedComponent.DestroyedCount);
        Assert.Equal(1, componentOfDestroyedObject.DestroyedCount);
    }

    [Fact]
    public void ChildrenCanChangeTheirParentWhileTheyAreEnabledOrDestroyed()
    {
        var parent = SceneObject.Create("parent");
        // The parent is inactive while the children are built, so that OnEnabled runs only after
        // the first child has its target.
        parent.SetActive(false);
        var children = Enumerable.Range(0, 3).Select(_ => SceneObject.Create("child", parent).Add<ParentChanger>()).ToArray();
        children[0].Target = SceneObject.Create("elsewhere");
        parent.SetActive(true);
        Assert.All(children, static child => Assert.True(child.IsActive));

        // The first child has moved to its target when it was enabled, so it survives. The second one does not survive, because it only
        // tries to move to the first one when it is destroyed.
        children[1].Target = children[0].Object;
        // The second child now calls SetParent from OnDisabled, in the middle of its own
        // destruction. The last assertion checks that this call did not attach it to the survivor.
        parent.Destroy();
        _host.RunFrames();
        Assert.Equal([0, 1, 1], children.Select(static child => child.DestroyedCount));
        Assert.Empty(children[0].Object.Children);
    }

    [Fact]
    public void ChildrenAddedToADestroyedObjectAreDestroyedToo()
    {
        var parent = SceneObject.Create("parent");
        parent.Destroy();
        // No frame runs in between, so the new object must already count as destroyed when Create
        // returns.
        Assert.False(SceneObject.Create("late", parent).Exists());
    }

    [Fact]
    public void ADestroyedObjectCannotReturnToTheScene()
    {
        var parent = SceneObject.Create("parent");
        parent.Destroy();
        _host.RunFrames();

        parent.MakeLastSibling();
        parent.SetParent(null);
        Assert.Empty(Scene.Roots);
    }

    /// <summary>
    /// Rounding to four decimals hides the small errors of the rotation, which would break an exact
    /// comparison. Z is dropped.
    /// </summary>
    private static Vector2 RoundPosition(Vector3 position) => new(MathF.Round(position.X, 4), MathF.Round(position.Y, 4));

    /// <summary>Creates an object that is rotated by 90 degrees, so that its X axis points upwards.</summary>
    private static SceneObject CreateRotatedObject(string name, Vector3 position)
    {
        var sceneObject = SceneObject.Create(name);
        sceneObject.LocalPosition = position;
        sceneObject.LocalAngles = new Vector3(0, 0, 90);
        return sceneObject;
    }

    /// <summary>Moves its object under the target whenever it is enabled or disabled.</summary>
    private sealed class ParentChanger : Component
    {
        public SceneObject? Target { get; set; }

        public int DestroyedCount { get; private set; }

        protected override void OnEnabled() => SetParentToTarget();

        protected override void OnDisabled() => SetParentToTarget();

        protected override void OnDestroyed() => DestroyedCount++;

        private void SetParentToTarget()
        {
            // Without a target the callbacks do nothing, so a test can use the component purely as
            // a counter.
            if (Target != null)
            {
                Object.SetParent(Target);
            }
        }
    }
}
