namespace Quenza.Ads;

/// <summary>Fetches the offers of a slot, again and again if wanted.</summary>
public abstract class CustomContentLoader : IDisposable
{
    public abstract event EventHandler<ContentLoadedEventArgs>? ContentFailedToLoad;

    public abstract event EventHandler<ContentLoadedEventArgs>? ContentLoaded;

    public abstract event EventHandler<ClickEventArgs>? HandledClick;

    public abstract event EventHandler<ClickEventArgs>? FailedHandleClick;

    /// <summary>The slot that was asked for last.</summary>
    public string? SlotName { get; protected set; }

    public abstract void loadCustomContent(string? adSlotName);

    /// <summary>What was loaded stays usable.</summary>
    public abstract void Dispose();

    /// <summary>What has come, or why nothing has.</summary>
    public class ContentLoadedEventArgs : EventArgs
    {
        public CustomContentBase[]? customContents { get; internal init; }

        public string? errorMessage { get; internal init; }

        public string? adSlotName { get; internal init; }
    }

    /// <summary>What became of a click that the plug-in was to deal with.</summary>
    public class ClickEventArgs : EventArgs
    {
        public string? adSlotName { get; internal init; }

        public string? lineItemId { get; internal init; }

        public string? urlString { get; internal init; }

        public string? errorMessage { get; internal init; }
    }
}
