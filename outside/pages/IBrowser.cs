namespace Outside.Pages;

/// <summary>Opens pages for the player to read.</summary>
public interface IBrowser
{
    /// <summary>Returns at once. False when the page is not going to open.</summary>
    bool Open(string address);
}
