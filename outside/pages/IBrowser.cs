namespace Outside.Pages;

/// <summary>Opens pages for the player to read.</summary>
public interface IBrowser
{
    /// <param name="address">Of the page; returns at once.</param>
    void Open(string address);
}
