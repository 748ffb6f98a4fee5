/*
 * Builds the addresses of web pages from a table in a JSON text asset. Load reads the table, the
 * constructor indexes its pages by name, and GetURL finds a page by the name of its Destination,
 * then adds the parameters and, where the page asks for it, a token for the player from URLUserId.
 * Two destinations skip the table and take their address from the first option.
 */
using System.Text;
using Tavrin.Protocol;

namespace Tavrin.Client.GameData;

/// <summary>Addresses of web pages. A page has the name of its destination; some want parameters, some want to know the player.</summary>
public sealed partial class URLList : EngineObject
{
    public const string RESOURCE_PATH = "Menu/Common/URLList";

    /// <summary>What the operator of the pages sets.</summary>
    public sealed class LinkKeys
    {
        public string salt = "",
            common_key = "",
            account_delete_key = "";
        public string contact_id_link_key_android = "",
            contact_id_link_key_ios = "",
            contact_id_link_key_delete_account = "";
    }

    public sealed class URLDescription
    {
        public string page = "";

        /// <summary>Full, of a page elsewhere; empty: it lies below the web address, under its own name.</summary>
        public string address = "";
        /// <summary>
        /// Both may be set; the contact block then comes before the deletion block.
        /// </summary>
        public bool needs_contact_id,
            needs_delete_account_id;
        public string[] param_names = [];
    }

    public sealed class Tables
    {
        public LinkKeys keys = new();
        public URLDescription[] pages = [];
    }

    private readonly Dictionary<string, URLDescription> m_url_dictionary;
    private readonly LinkKeys m_keys;

    public URLList(Tables tables)
    {
        Name = nameof(URLList);
        // Page names must be unique: a duplicate makes ToDictionary throw.
        m_url_dictionary = tables.pages.ToDictionary(page => page.page);
        m_keys = tables.keys;
    }

    /// <summary>
    /// A missing asset or a JSON null gives empty tables, with which GetURL still forms plain
    /// addresses below the web address.
    /// </summary>
    public static URLList Load() =>
        new(App.Current.Assets.Load<TextAsset>(RESOURCE_PATH) is { } text ? Json.Read<Tables>(text.Text) ?? new Tables() : new Tables());

    /// <summary>The address of a page, with option values in the order of its parameters.</summary>
    public string GetURL(Destination destination, params string[] options)
    {
        switch (destination)
        {
            case Destination.FolderSpecified:
                return options.Length > 0 ? $"{HTTPQueue.ViewUrl}/{options[0]}" : "";
            case Destination.URLSpecified:
                return options.Length > 0 ? options[0] : "";
        }
        string name = destination.ToString();
        // A page that isn't in the table gets an empty description: its address is ViewUrl and its
        // name, and options are dropped because no parameter names exist.
        URLDescription description = m_url_dictionary.GetValueOrDefault(name) ?? new URLDescription();
        var url = new StringBuilder(description.address.Length > 0 ? description.address : $"{HTTPQueue.ViewUrl}/{name}");
        char separator = '?';
        // Pairs by position and stops at the shorter list: the name "id" with the options "7" and
        // "x" gives only "?id=7".
        for (int i = 0; i < Math.Min(options.Length, description.param_names.Length); i++)
            Append($"{description.param_names[i]}={Uri.EscapeDataString(options[i])}");
        if (description.needs_contact_id)
            AppendPlayer(before: "", m_keys.contact_id_link_key_android, m_keys.common_key);
        if (description.needs_delete_account_id)
            AppendPlayer("direct=vivivar_or_azo&", m_keys.contact_id_link_key_delete_account, m_keys.account_delete_key);
        return url.ToString();

        void Append(string text)
        {
            url.Append(separator).Append(text);
            // Only the first addition follows a question mark, so all of them must go through
            // Append.
            separator = '&';
        }

        void AppendPlayer(string before, string link, string key)
        {
            // One token serves the whole block, since its text was made with the very date, time
            // and random number that are sent beside it.
            URLUserId.Token token = URLUserId.Encrypt(AccountRecord.Load().ContactID.ToString(), m_keys.salt, key);
            Append($"{before}link={link}&user_id={token.Text}&dt={token.Date}&tm={token.Time}&rid={token.Random}");
        }
    }
}
