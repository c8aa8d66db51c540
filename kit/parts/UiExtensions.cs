using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>Extends the engine's basic UI elements with those of the game.</summary>
public static partial class UiExtensions
{
    extension(Ui)
    {
        /// <summary>Creates the background of a dialog or menu. It darkens the farm, and hides all dialogs and menus below it.</summary>
        public static UiBuilder Backdrop(string name) => Ui.Box(name, Styles.Backdrop).Fill().With<Backdrop>();

        /// <summary>
        /// Creates a menu or dialog above the darkened farm, with an optional title on a ribbon. Children are arranged in a column.
        /// </summary>
        public static UiBuilder Window(string title, float width)
        {
            var content = Ui.Column(gap: 30).FillWidth();
            return Ui.Backdrop("window").Children(CreateSheet(CreateTitle(title), width, content)).WithChildContainer(content);
        }

        /// <summary>
        /// Creates a menu or dialog above the darkened farm, with a title on a ribbon and a close button. Children are arranged in a
        /// column.
        /// </summary>
        public static UiBuilder Window(string title, float width, out Button closeButton) =>
            Ui.Window(CreateTitle(title), width, out closeButton);

        /// <inheritdoc cref="Window(string, float, out Button)"/>
        /// <param name="footer">An element below the menu, which is moved into the lower part of the menu in a wide window.</param>
        public static UiBuilder Window(UiBuilder? title, float width, out Button closeButton, UiBuilder? footer = null)
        {
            var content = Ui.Column(gap: 30).FillWidth();
            var sheet = CreateSheet(title, width, content, out closeButton);
            var window = Ui.Backdrop("window").Column(gap: 24).With<FixedTopColumn>().Children(sheet);
            if (footer != null)
            {
                var footerRow = Ui.Row().With<PopIn>().Children(footer);
                var sheetFooter = new SheetFooter(window.Object.Get<Column>()!, sheet.Object.Get<LayoutGroup>()!, footerRow.UiTransform);
                window.Children(footerRow).With(sheetFooter).AdaptToWindow(_ => sheetFooter.UpdateLayout());
            }

            return window.WithChildContainer(content);
        }

        /// <summary>
        /// Creates a menu with a title, a close button and an additional offer. Also returns the menu's panel, which the caller can move
        /// freely.
        /// </summary>
        public static UiBuilder Window(string title, float width, out Button closeButton, out SceneObject sheet, UiBuilder offer)
        {
            var content = Ui.Column(gap: 30).FillWidth();
            var sheetBuilder = CreateSheet(Ui.Text(title, Styles.Title), width, content, out closeButton)
                .StoreIn(out sheet)
                .Children(offer.IgnoreLayout());
            return Ui.Backdrop("window").Children(sheetBuilder).WithChildContainer(content);
        }

        /// <summary>Creates the ribbon that shows the title at the top of a menu or dialog.</summary>
        public static UiBuilder Ribbon(UiBuilder name, float width) =>
            Ui.Image("ui/ribbon").Size(width, 116).IgnoreLayout().Top(-52).Children(
                name.Fill(sides: 90, top: 12, bottom: 26).ShrinkToFit());

        /// <summary>Creates the close button at the corner of a menu or dialog.</summary>
        public static UiBuilder CloseButton(out Button closeButton) =>
            Ui.IconButton("ui/close", Styles.Round).Size(116, 122).IgnoreLayout().TopRight(-26, -40).StoreIn(out closeButton);

        /// <summary>Creates a box with an icon and text.</summary>
        public static UiBuilder IconBox(string icon, string text, BoxStyle style) =>
            Ui.Box(text, style).Row(gap: 18).Children(
                Ui.Image(icon).Size(64, 64),
                Ui.Text(text, style.Text));

        public static UiBuilder IconTextButton(string icon, string text, BoxStyle style) => Ui.IconBox(icon, text, style).With<Button>();

        /// <summary>Creates an image of rays, as a background for celebrations.</summary>
        public static UiBuilder Rays(float size) => Ui.Image("ui/rays").Size(size, size);
    }

    extension(UiBuilder element)
    {
        /// <summary>Positions the element below its parent, horizontally centred.</summary>
        public UiBuilder PlaceBelow(float gap)
        {
            var transform = element.UiTransform;
            transform.AnchorMin = Anchor.Bottom;
            transform.AnchorMax = Anchor.Bottom;
            transform.Pivot = Anchor.Top;
            transform.AnchoredPosition = new Vector2(0, -gap);
            return element;
        }

        /// <summary>Makes a scroll view as high as its content, up to a maximum height.</summary>
        public UiBuilder FitHeight(float maxHeight) =>
            element.Height(maxHeight).With<ScrollHeightFitter>(fitter => fitter.MaxHeight = maxHeight);

        /// <summary>Shrinks the text until it fits its area, but not below a readable size.</summary>
        public UiBuilder ShrinkToFit()
        {
            element.StoreIn(out Label label);
            label.AdaptsFontSize = true;
            label.MaxFontSize = label.FontSize;
            return element.AdaptToWindow(_ =>
            {
                var readableSize = Layout.IsWide ? Styles.MinFontSizeInWideWindow : 20;
                label.MinFontSize = MathF.Min(label.MaxFontSize, readableSize);
            });
        }

        /// <summary>Sets a different font size for wide windows.</summary>
        public UiBuilder FontSizeInWideWindow(float size)
        {
            element.StoreIn(out Label label);
            var normalSize = label.FontSize;
            return element.AdaptToWindow(_ => label.FontSize = Layout.IsWide ? size : normalSize);
        }

        /// <summary>Sets a different width for the menu or dialog in wide windows.</summary>
        public UiBuilder SheetWidthInWideWindow(float width)
        {
            var sheet = GetSheet(element.Object);
            var normalWidth = sheet.SizeDelta.X;
            return element.AdaptToWindow(_ => sheet.SizeDelta = sheet.SizeDelta with { X = Layout.IsWide ? width : normalWidth });
        }

        /// <summary>Uses different layouts for wide windows and for all other windows.</summary>
        public UiBuilder WithWideOrNormalLayout(LayoutGroup wideLayout, LayoutGroup normalLayout)
        {
            return element.With(wideLayout).With(normalLayout).AdaptToWindow(_ => EnableMatchingLayout());

            void EnableMatchingLayout()
            {
                // The layout that was enabled last arranges the children, so both are disabled first.
                wideLayout.Enabled = false;
                normalLayout.Enabled = false;
                var matchingLayout = Layout.IsWide ? wideLayout : normalLayout;
                matchingLayout.Enabled = true;
            }
        }

        /// <summary>
        /// Makes the text as wide as its content, up to a maximum width, and shrinks longer text. Suitable for numbers of any size.
        /// </summary>
        public UiBuilder ShrinkToFit(float maxWidth) => element.MaxWidth(maxWidth).ShrinkToFit();
    }

    extension(SceneObject parent)
    {
        /// <summary>Replaces all children of an object.</summary>
        public void ReplaceChildren(params ReadOnlySpan<SceneObject?> newChildren)
        {
            foreach (var child in parent.Children.ToArray())
            {
                child.Destroy();
            }

            foreach (var element in newChildren)
            {
                element?.SetParent(parent);
            }
        }
    }

    private static UiBuilder? CreateTitle(string title) => title.Length > 0 ? Ui.Text(title, Styles.Title) : null;

    private static UiBuilder CreateSheet(UiBuilder? title, float width, UiBuilder content, out Button closeButton) =>
        CreateSheet(title, width, content).Children(Ui.CloseButton(out closeButton));

    private static UiBuilder CreateSheet(UiBuilder? title, float width, UiBuilder content) =>
        Ui.Box(SheetName, title == null ? Styles.UntitledWindow : Styles.Window).Width(width).Column().With<PopIn>().Children(
            content,
            title == null ? null : Ui.Ribbon(title, width - 150));
}
