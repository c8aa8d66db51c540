namespace Quenza.Ads;

/// <summary>Settling a player's consents, which ends exactly once, also when one of its steps fails.</summary>
internal sealed class ConsentRun(Action onComplete)
{
    private bool _isOver;

    public void Complete()
    {
        if (!_isOver)
        {
            _isOver = true;
            onComplete();
        }
    }

    public void Step(Action step)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            AdLogger.Error($"Consent management has failed: {e}");
            Complete();
        }
    }
}
