namespace Quenza.Ads;

/// <summary>Loads the custom content of a slot. A loader can be used repeatedly.</summary>
public abstract class CustomContentLoader : IDisposable
{
    public abstract event EventHandler<ContentLoadedEventArgs>? ContentFailedToLoad;

    public abstract event EventHandler<ContentLoadedEventArgs>? ContentLoaded;

    public abstract event EventHandler<ClickEventArgs>? HandledClick;

    public abstract event EventHandler<ClickEventArgs>? FailedHandleClick;

    /// <summary>The slot whose content was last requested.</summary>
    public string? SlotName { get; protected set; }

    public abstract void loadCustomContent(string? adSlotName);

    /// <summary>Releases the loader. Content that has been loaded remains usable.</summary>
    public abstract void Dispose();

    /// <summary>The loaded content, or the reason why loading failed.</summary>
    public class ContentLoadedEventArgs : EventArgs
    {
        public CustomContentBase[]? customContents { get; internal init; }

        public string? errorMessage { get; internal init; }

        public string? adSlotName { get; internal init; }
    }

    /// <summary>The result of a click that the plug-in has handled.</summary>
    public class ClickEventArgs : EventArgs
    {
        public string? adSlotName { get; internal init; }

        public string? lineItemId { get; internal init; }

        public string? urlString { get; internal init; }

        public string? errorMessage { get; internal init; }
    }
}
