using Nexo;

/// <summary>Pauses the animation of its object at the last frame.</summary>
public sealed class PauseAnimation : Component
{
    protected override void OnStart()
    {
        var animator = Object.Get<Animator>()!;
        animator.Play("Daily-Challenges", 0, 0.99f);
        animator.Speed = 0;
    }
}
