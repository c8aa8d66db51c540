namespace Nexo;

/// <summary>
/// Covers the game as a full-screen advertisement or a page in the browser does on a phone. The game is paused and its last picture
/// stays below; the cover has objects, a time, touches, keys and sounds of its own.
/// </summary>
public sealed class Cover
{
    private static readonly Queue<Cover> Asked = new();
    private static readonly Stack<Cover> Open = new();
    private readonly Func<Cover, SceneObject> _content;
    private readonly Stage _asker = Stage.Current;
    private readonly int _frame = Time.Frame;
    private bool _isClosed;

    static Cover() => ProcessState.OnReset(ForgetAll);

    private Cover(Func<Cover, SceneObject> content) => _content = content;

    /// <summary>How many covers lie over the game, one above the other.</summary>
    public static int Count => Open.Count;

    /// <summary>Covers the game after its next frame, in which it still gets what was posted until then.</summary>
    /// <param name="content">Builds what is seen, on a canvas of its own, and may close the cover.</param>
    public static Cover Show(Func<Cover, SceneObject> content)
    {
        MainThread.Demand("Cover.Show");
        var cover = new Cover(content);
        Asked.Enqueue(cover);
        return cover;
    }

    /// <summary>Takes the cover away after the running frame. Only the first call counts.</summary>
    /// <param name="answer">What the one who showed the cover hears, in a frame after the resume.</param>
    public void Close(Action? answer = null)
    {
        MainThread.Demand("Cover.Close");
        if (_isClosed)
        {
            return;
        }

        _isClosed = true;
        if (answer != null)
        {
            _asker.Posted.Post(static state => ((Action)state!)(), answer);
        }

        GameLoop.BetweenFrames(RemoveClosed);
    }

    /// <summary>Opens what was asked for, once the game has had a frame since.</summary>
    internal static void OpenAsked()
    {
        while (Asked.TryPeek(out var next) && next._frame < Time.Frame)
        {
            Asked.Dequeue();
            if (!next._isClosed)
            {
                Open.Push(next);
                GameLoop.RaiseStage(next.Build);
            }
        }
    }

    /// <summary>Who quits has answered nothing.</summary>
    internal static void ForgetAll()
    {
        foreach (var cover in Open)
        {
            cover._isClosed = true;
        }

        Open.Clear();
        Asked.Clear();
    }

    /// <summary>One that lies below another one waits for it.</summary>
    private static void RemoveClosed()
    {
        while (Open.TryPeek(out var uppermost) && uppermost._isClosed)
        {
            Open.Pop();
            GameLoop.DropStage();
        }
    }

    private void Build()
    {
        try
        {
            Templates.Instantiate(() => _content(this), Ui.Canvas("cover").Wake());
        }
        catch (Exception e)
        {
            // An empty cover would lie over the game for ever.
            EngineConsole.LogException(e);
            Close();
        }
    }
}
