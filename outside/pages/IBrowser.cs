namespace Outside.Pages;

/// <summary>Opens web pages for the player.</summary>
public interface IBrowser
{
    /// <summary>Starts opening a page and returns immediately. Returns false if the page cannot be opened.</summary>
    bool Open(string url);
}
