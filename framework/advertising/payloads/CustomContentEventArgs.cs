namespace Vrelworks.Framework.Services.Advertising;

public abstract class CustomContentLoadEventArgsBase(string? slotName) : EventArgs
{
    public string? SlotName => slotName;
}

public class CustomContentLoadEventArgs(ICustomContent[]? contents, string? slotName) : CustomContentLoadEventArgsBase(slotName)
{
    /// <summary>The loaded content. The listener must dispose it.</summary>
    public ICustomContent[]? Contents => contents;
}

public class CustomContentFailedToLoadEventArgs(string? errorMessage, string? slotName) : CustomContentLoadEventArgsBase(slotName)
{
    public string? ErrorMessage => errorMessage;
}

/// <summary>Describes a click on an advertisement. The ad engine has either handled the click or failed to do so.</summary>
public abstract class CustomContentClickEventArgsBase(string? slotName, string? lineItemId, string? urlString) : EventArgs
{
    public string? SlotName => slotName;

    public string? LineItemId => lineItemId;

    public string? UrlString => urlString;
}

public class CustomContentHandleClickEventArgs(string? slotName, string? lineItemId, string? urlString)
    : CustomContentClickEventArgsBase(slotName, lineItemId, urlString);

public class CustomContentFailedHandleClickEventArgs(string? errorMessage, string? slotName, string? lineItemId, string? urlString)
    : CustomContentClickEventArgsBase(slotName, lineItemId, urlString)
{
    public string? ErrorMessage => errorMessage;
}
