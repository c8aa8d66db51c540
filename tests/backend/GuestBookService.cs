namespace Backend.Tests;

/// <summary>Keeps what players write into the guest book.</summary>
internal sealed class GuestBookService : GatewayService
{
    private readonly Records<Entry> _entries;

    public GuestBookService(BackendState world)
        : base(world)
    {
        _entries = world.Records<Entry>("guest book");
        On("POST", "v1/{page}/entries", Write);
        On("GET", "v1/{page}/entries", call => Response.Json(_entries.All().Where(entry => entry.Page == call["page"])));
    }

    private Response Write(ServiceRequest call)
    {
        var player = SessionOf(call.Request);
        var wish = call.Read<Wish>();
        _entries.Set(BackendState.NewId(), new Entry(call["page"], wish.Text, World.Now), player.Owner);
        if (_entries.FindByOwner(player.Owner).Count > 2)
        {
            throw new ServiceException(403, "zav.overloaded", 10007, "Two entries are enough.");
        }

        return Response.Json(new { status_code = 0 });
    }

    private sealed record Wish(string Text);

    private sealed record Entry(string Page, string Text, DateTimeOffset Written);
}
