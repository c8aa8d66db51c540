namespace Quenza.Ads;

/// <summary>One run of consent management, which completes exactly once, even if one of its steps throws an exception.</summary>
internal sealed class ConsentRun(Action onComplete)
{
    private bool _isOver;

    public void Complete()
    {
        if (_isOver)
        {
            return;
        }

        _isOver = true;
        onComplete();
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
