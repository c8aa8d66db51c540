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
        var parent = SceneObject.Create("parent");
        parent.LocalPosition = new Vector3(10, 0, 0);
        parent.LocalAngles = new Vector3(0, 0, 90);
        var child = SceneObject.Create("child");
        child.LocalPosition = new Vector3(2, 0, 1);

        child.SetParent(parent);
        Assert.Equal(10, child.Position.X, 4);
        Assert.Equal(2, child.Position.Y, 4);

        parent.LocalPosition = Vector3.Zero;
        child.Position = new Vector3(0, 5, 0);
        Assert.Equal(5, child.LocalPosition.X, 4);
    }

    [Fact]
    public void AComponentIsNotifiedOnceOfItsDestruction()
    {
        var parent = SceneObject.Create("parent");
        var child = SceneObject.Create("child", parent);
        var removed = parent.Add<ParentChanger>();
        var destroyed = child.Add<ParentChanger>();
        removed.Remove();
        child.Destroy();
        parent.DestroyNow();
        _host.RunFrames();
        Assert.Equal(1, removed.DestroyedCount);
        Assert.Equal(1, destroyed.DestroyedCount);
    }

    [Fact]
    public void ChildrenCanChangeTheirParentWhileTheyAreEnabledOrDestroyed()
    {
        var holder = SceneObject.Create("holder");
        holder.SetActive(false);
        var children = Enumerable.Range(0, 3).Select(_ => SceneObject.Create("child", holder).Add<ParentChanger>()).ToArray();
        children[0].Target = SceneObject.Create("elsewhere");
        holder.SetActive(true);
        Assert.All(children, static child => Assert.True(child.IsActive));

        children[1].Target = children[0].Object;
        holder.Destroy();
        _host.RunFrames();
        Assert.Equal([0, 1, 1], children.Select(static child => child.DestroyedCount));
        Assert.Empty(children[0].Object.Children);
    }

    [Fact]
    public void ChildrenAddedToADestroyedObjectAreDestroyedToo()
    {
        var parent = SceneObject.Create("parent");
        parent.Destroy();
        Assert.False(SceneObject.Create("late", parent).Exists());
        _host.RunFrames();
        parent.MoveToLast();
        parent.SetParent(null);
        Assert.Empty(Scene.Roots);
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
            if (Target != null)
            {
                Object.SetParent(Target);
            }
        }
    }
}
