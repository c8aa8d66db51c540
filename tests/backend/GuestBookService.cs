/*
 * Offers one operation that adds an entry to a page and one that lists the entries of a page.
 * Entries of all pages share one set of records, in which each entry is owned by the player who
 * wrote it.
 */
namespace Backend.Tests;

/// <summary>Stores what players write in the guest book.</summary>
internal sealed class GuestBookService : GatewayService
{
    private readonly Records<Entry> _entries;

    public GuestBookService(BackendState state)
        : base(state)
    {
        _entries = state.Records<Entry>("guest book");
        AddOperation("POST", "v1/{page}/entries", AddEntry);
        AddOperation("GET", "v1/{page}/entries", request => Response.Json(_entries.All().Where(entry => entry.Page == request["page"])));
    }

    private Response AddEntry(ServiceRequest request)
    {
        var player = GetSession(request.HttpRequest).Owner;
        var text = request.ReadBody<EntryRequest>().Text;
        _entries.Set(BackendState.CreateId(), new Entry(request["page"], text, State.Now), player);
        // The count includes the entry just added, so a player's third one is refused. It covers
        // all pages together.
        if (_entries.FindByOwner(player).Count > 2)
        {
            throw new ServiceException(403, "zav.overloaded", 10007, "Each player can write only two entries.");
        }

        return Response.Json(new { status_code = 0 });
    }

    private sealed record EntryRequest(string Text);

    private sealed record Entry(string Page, string Text, DateTimeOffset Written);
}
