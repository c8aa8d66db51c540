using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays one animal in a pen, awake or asleep.</summary>
public sealed class AnimalLayerController : Component
{
    private Animator? animator;

    /// <summary>The animal's shadow on the ground, which is drawn below all animals in the pen.</summary>
    public List<SpriteRenderer> zeroLayer = [];

    /// <summary>
    /// All parts of the animal's body. They share one sorting order, so that the animal completely covers any animal behind it.
    /// </summary>
    public List<SpriteRenderer> firstLayer = [];

    public List<SpriteRenderer> secondLayer = [];

    public List<SpriteRenderer> thirdlayer = [];

    /// <summary>The parts of the marker above a sleeping animal, which shows the feed that the animal needs.</summary>
    public List<SpriteRenderer> fourthlayer = [];

    public void SetSortingLayer(int baseLayer)
    {
        SetOrder(zeroLayer, baseLayer + 2);
        SetOrder(firstLayer, baseLayer + 3);
        SetOrder(secondLayer, baseLayer + 4);
        SetOrder(thirdlayer, baseLayer + 5);
        SetOrder(fourthlayer, baseLayer + 6);
    }

    public void Idle()
    {
        HideSleepMarker();
        ChangeState("sleep", "idle");
    }

    /// <param name="isFlipped">Whether the animal is mirrored. Its marker is then mirrored again, so that it looks like all others.</param>
    public void Sleep(bool isFlipped)
    {
        foreach (var marker in fourthlayer)
        {
            marker.Object.SetActive(true);
            marker.Object.LocalScale = new Vector3(isFlipped ? -1 : 1, 1, 1);
        }

        ChangeState("idle", "sleep");
    }

    /// <summary>Hides the marker above a sleeping animal.</summary>
    public void HideSleepMarker() => fourthlayer.ForEach(static marker => marker.Object.SetActive(false));

    public Animator GetAnimator() => animator ??= Object.Get<Animator>()!;

    private static void SetOrder(List<SpriteRenderer> layer, int sortingOrder)
    {
        foreach (var renderer in layer)
        {
            renderer.SortingOrder = sortingOrder;
        }
    }

    private void ChangeState(string oldState, string newState)
    {
        GetAnimator().ResetTrigger(oldState);
        GetAnimator().SetTrigger(newState);
    }
}
