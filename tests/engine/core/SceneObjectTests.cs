using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public class SceneObjectTests
{
    public SceneObjectTests()
    {
        ProcessState.Reset();
        MainThread.Claim();
    }

    [Fact]
    public void KeepsItsLocalPlaceUnderANewParentAndFollowsIt()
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
}
